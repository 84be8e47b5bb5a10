/*
 * Hangs each watch in a linked list that starts in its control, leaving the old list before it
 * joins the new.
 */
#include "gui/window/YControlWatch.h"

#include "gui/window/YControl.h"

YControlWatch& YControlWatch::operator=(YControl* watched)
{
    if (control) {
        YControlWatch** link = &control->watches;
        while (*link != this) {
            link = &(*link)->next;
        }
        *link = next;
    }
    control = watched;
    if (control) {
        next = std::exchange(control->watches, this);
    }
    return *this;
}
