#pragma once

#include <pugixml.hpp>
#include <string>
#include <string_view>

namespace eng {
// An XML file of the assets, whose mistakes are logged with file and line. A broken one has an empty root.
class XmlFile {
public:
    explicit XmlFile(std::string path);

    pugi::xml_node root() const { return document_.document_element(); }
    void complain(pugi::xml_node at, std::string_view what) const { complain(at.offset_debug(), what); }

private:
    void complain(std::ptrdiff_t offset, std::string_view what) const;

    std::string path_, text_;
    pugi::xml_document document_;
};
}
