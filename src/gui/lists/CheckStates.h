#pragma once

#include "gui/window/XMLAttributes.h"
#include "values/StyleIdentifiers.h"

// The attribute "check" of a list's row or a tree's node. Two bits count, and both together mean checked.
inline YCheckBoxState ReadCheckState(const YXMLItem& item)
{
    using enum YCheckBoxState;
    constexpr YCheckBoxState kStates[] = {Off, On, Grayed, On};
    return kStates[FindIntAttribute(item, "check").value_or(0) & 3];
}
