#pragma once

#include <memory>

class YControl;
class YValue;
class YXMLItem;

// Builds controls, layouts and values from their descriptions in XML. Names count without regard to case, and
// what is built before a failure stays in the tree.
namespace YXmlLoader {

// What the item's elements describe becomes children and layouts of the control. The controls inside a
// layout's element go into the control's newest layout. Unknown elements are skipped with all that they hold.
void BuildChildren(YControl& control, const YXMLItem& item);

// The item must have a "type"; an unknown one gives null.
std::unique_ptr<YValue> CreateValue(const YXMLItem& item);

} // namespace YXmlLoader
