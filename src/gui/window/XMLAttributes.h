#pragma once

#include "io/xml/YXMLItem.h"
#include "values/YStorable.h"

#include <optional>

// The attributes of descriptions and of stored states. A number is the digits that its text begins with, and
// any number but 0 is true.

std::optional<int32_t> FindIntAttribute(const YXMLItem& item, const YString& attribute);

// A missing attribute leaves the field as it is.
void ReadAttribute(const YXMLItem& item, const YString& attribute, int32_t& field);
void ReadAttribute(const YXMLItem& item, const YString& attribute, bool& field);
void ReadAttribute(const YXMLItem& item, const YString& attribute, double& field); // only a finite one

// Any name as that of an element or an attribute: what XML does not allow there becomes "_". A leading digit
// stays, for the controls that have only a number.
YString ToXMLName(const YString& name);
