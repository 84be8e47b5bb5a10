/*
 * Offers two ways to store a member, which differ in what a missing attribute means: StoreName
 * reads it as the default and writes none for the default, while StoreKeptName always writes one
 * and leaves the member as it was when none is found.
 */
#pragma once

#include "io/xml/YStoreContext.h"
#include "values/YIdentifierTable.h"

// Members of enumerations in settings, by their names. The table in io/xml/StoredNumbers.h compares these and
// their relatives.

template <typename E>
void StoreName(const YStoreContext& context, const YString& name, E& member, E defaultMember)
{
    if (!context.IsStoring()) {
        const YString* const text = context.item->FindAttribute(name);
        member = text ? YIdentifierParser<E>()(*text) : defaultMember;
    } else if (member == defaultMember) {
        // A name left from an earlier save would otherwise win over the default when loading.
        context.item->RemoveAttribute(name);
    } else {
        context.item->SetAttribute(name, YIdentifierName<E>()(member));
    }
}

template <typename E>
void StoreKeptName(const YStoreContext& context, const YString& name, E& member, E unknown = {})
{
    if (context.IsStoring()) {
        context.item->SetAttribute(name, YIdentifierName<E>()(member));
    } else if (const YString* const text = context.item->FindAttribute(name)) {
        // An unknown name gives `unknown`, which is the member numbered zero unless the caller
        // says otherwise.
        member = YIdentifierParser<E>()(*text, unknown);
    }
}
