#include "engine/xml.h"

#include "engine/codec.h"

#include <fmt/format.h>

namespace eng {
XmlFile::XmlFile(std::string path) : path_(std::move(path)), text_(readFile(path_).value_or("")) {
    auto result = document_.load_buffer(text_.data(), text_.size(), pugi::parse_default, pugi::encoding_utf8);
    if (result) return;
    complain(result.offset, result.description());
    document_.reset();
}

void XmlFile::complain(std::ptrdiff_t offset, std::string_view what) const {
    auto end = text_.begin() + std::clamp<std::ptrdiff_t>(offset, 0, std::ssize(text_));
    log(Level::Error, fmt::format("{}:{}: {}", path_, 1 + std::count(text_.begin(), end, '\n'), what));
}
}
