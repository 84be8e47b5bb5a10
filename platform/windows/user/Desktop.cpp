/*
 * Ties the calling thread to a back end and undoes that again, and passes on window details that
 * Windows has no call for. Connect fills books.backEnd and opens the queue, which marks the window
 * thread; Leave, on that thread alone, empties the books and then closes the queue. The other
 * functions look the window up under a BooksLock and do nothing for an unknown handle.
 */
#include "windows/user/Desktop.h"

#include "windows/user/Books.h"
#include "windows/user/memory/MemoryBackEnd.h"
#include "windows/user/x11/X11BackEnd.h"

#include <utility>

#include <pthread.h>

namespace {

void HideAllWindows()
{
    // The handles are copied first, since Hide may send messages and a window procedure may change
    // the map meanwhile.
    std::vector<HWND> handles;
    for (const auto& [handle, window] : books.windows) {
        handles.push_back(handle);
    }
    for (const HWND handle : handles) {
        books.Hide(handle);
    }
}

} // namespace

bool Desktop::Connect()
{
    const BooksLock lock;
    // Only a missing back end, or a lost one on the window thread, leads to a new connection.
    if (books.backEnd && (!IsWindowThread() || !books.backEnd->IsLost())) {
        return IsWindowThread();
    }
    std::shared_ptr<BackEnd> backEnd = MemoryBackEnd::GetChosen();
    if (!backEnd) {
        backEnd = X11BackEnd::Connect();
    }
    // After a loss the queue is still open, so only the first connection opens it.
    if (!backEnd || (!books.backEnd && !queue.Open())) {
        return false;
    }
    pthread_setname_np(pthread_self(), kThreadName);
    HideAllWindows();
    books.input.clear();
    books.cursorSerial = 0;
    books.backEnd = std::move(backEnd);
    return true;
}

void Desktop::Leave()
{
    if (!IsWindowThread()) {
        return;
    }
    {
        const BooksLock lock;
        for (const auto& [handle, window] : books.windows) {
            if (window.isShown) {
                books.backEnd->Hide(window);
            }
        }
        books = {};
    }
    queue.Close();
}

bool Desktop::QueueCall(std::function<void()> call) { return queue.AddCall(std::move(call)); }

void Desktop::MarkAsMenu(HWND handle, bool isMenu)
{
    const BooksLock lock;
    if (Window* window = books.Find(handle)) {
        window->isMenu = isMenu;
    }
}

void Desktop::SetLeastSize(HWND handle, int width, int height)
{
    const BooksLock lock;
    Window* window = books.Find(handle);
    const POINT size{width, height};
    // The size is stored in any case, but the back end hears of it only if it changed and the
    // window is shown.
    if (window && !(std::exchange(window->leastSize, size) == size) && window->isShown) {
        books.backEnd->Decorate(*window);
    }
}

POINT Desktop::GetHostFrame(HWND handle)
{
    const BooksLock lock;
    const Window* window = books.Find(handle);
    return window && window->IsEmbedded() && window->isShown ? books.backEnd->GetHostFrame(*window) : POINT{};
}
