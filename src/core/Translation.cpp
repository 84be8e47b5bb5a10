/*
 * Looks a text up in the installed translator and returns the text itself when there is no
 * translator or no translation.
 */
#include "core/Translation.h"

#include "core/YTranslator.h"

YTranslator* InstalledTranslator = nullptr;

YString TranslateText(const YString& text, const YString& context)
{
    const YString* translation = InstalledTranslator ? InstalledTranslator->Find(text, context) : nullptr;
    return translation ? *translation : text;
}
