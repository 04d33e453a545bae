#pragma once

#include "engine/app.h"

#include <map>

namespace eng {
struct Art;                                               // what the painter makes of a picture when it is first drawn
struct Picture { std::string name; Int2 pixels{}; Vec2 pivot{.5f, .5f}; float perUnit{100}; bool drawn{};   // drawn = placeholder
  std::string file{}; Rect part{};                        // where its pixels are; part: of the file, empty = all of it
  mutable std::shared_ptr<Art> art{}; };
struct Sound   { std::string name; float seconds{}; };
struct Template;                                          // an object file, see 6.1
using PicturePtr = std::shared_ptr<const Picture>;  using TemplatePtr = std::shared_ptr<const Template>;

template<class T> std::shared_ptr<const T> load(std::string_view location);   // null when missing; T: std::string (bytes), Picture, Sound, Template
template<class T> Task<std::shared_ptr<const T>> loadLater(std::string location);   // the same, at least one frame later
PicturePtr cut(const PicturePtr&, Rect pixels, Vec2 pivot, float perUnit);   // a part of a picture
void unloadUnused();                                      // forgets what no shared_ptr holds; once per scene switch
struct Fonts { std::string standard{"main"};              // ins<Fonts>(); standard: for all texts without a font of their own
  std::map<std::string, std::string, std::less<>> files;  // by font name: files with blanks between, the first that has the letter is used
  void add(std::string name, std::string list) { files[std::move(name)] = std::move(list); } };
}
