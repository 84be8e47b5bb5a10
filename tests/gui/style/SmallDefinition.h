#pragma once

#include "core/YColor.h"
#include "gfx/YVector2DT.h"
#include "io/xml/YXMLItem.h"

#include <string>
#include <vector>

// A whole style definition that draws nothing, for tests to add what they are about.
class SmallDefinition {
public:
    SmallDefinition();

    // Merges attributes of the root and elements into what is there. Elements with an "id" are appended.
    SmallDefinition& Add(const std::string& attributes, const std::string& elements = {});

    // Of one colour, or with its pixels row by row.
    SmallDefinition& AddPicture(const std::string& id, YSize size, const std::vector<YColor>& pixels);
    YXMLItem& AddResource(const std::string& id, const std::string& bytes);

    std::string GetBytes() const;

    YXMLItem root{"style"};

private:
    std::string data;
};
