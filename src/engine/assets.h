#pragma once

#include "engine/app.h"

#include <map>

namespace eng {
struct Art;  // what the painter makes of a picture when it is first drawn
struct Picture;
struct Template;  // an object file, see objectfile.h
using PicturePtr = std::shared_ptr<const Picture>;
using TemplatePtr = std::shared_ptr<const Template>;

// What is known of a picture without looking at it.
struct Picture {
    std::string name;  // the last part of its location
    Int2 pixels{};
    Vec2 pivot{.5f, .5f};
    float perUnit{100};  // pixels in a unit of the world
    bool drawn{};        // a placeholder: there is no file
    std::string file{};  // where its pixels are
    Rect part{};         // of the file, from its upper left corner; empty = all of it
    mutable std::shared_ptr<Art> art{};
};

struct Sound {
    std::string name;
    float seconds{};
    std::string file{};
};

// Gives what lies at a location below the asset root: "Sound/click", "Prefabs/Heros/Carrot", "Table/Items.csv". Only
// texts and bytes are named with their extension. For a missing a/b/name there may be an a/b/_any, which serves its
// whole folder; null when there is none either. A picture is never missing: without a file it is a drawn placeholder.
template <class T>
std::shared_ptr<const T> load(std::string_view location);  // std::string (bytes), Picture, Sound, Template
template <> std::shared_ptr<const std::string> load(std::string_view);
template <> PicturePtr load(std::string_view);
template <> std::shared_ptr<const Sound> load(std::string_view);
template <> TemplatePtr load(std::string_view);

// The same, at least one frame later.
template <class T> Task<std::shared_ptr<const T>> loadLater(std::string location) {
    co_await nextFrame();
    co_return load<T>(location);
}

PicturePtr cut(const PicturePtr&, Rect pixels, Vec2 pivot, float perUnit);  // a part of it, from its upper left corner
void unloadUnused();  // forgets what no shared_ptr holds; once per scene switch

// The files of a font, with blanks between: the first that has the letter is used. "A.ttf+4" makes its letters 4 % of
// their size fatter to all sides, and rounder.
struct FontFiles {
    std::string files;
    std::string plain;  // comes first for texts that need no letters but those of western Europe
};

// What project.xml names for the whole game, as ins<Project>(). Layers have the numbers of their places.
struct Project {
    Project();
    std::vector<std::string> sorting;  // first = lowest
    std::vector<std::string> collision;
    std::vector<std::uint32_t> meets;  // for each collision layer a mask of those it meets
    std::map<std::string, FontFiles, std::less<>> fonts;
};

// The fonts by name, as ins<Fonts>().
struct Fonts {
    std::string standard{"main"};  // for all texts without a font of their own
    std::string title{"title"};    // for those that ask for "title"
    std::map<std::string, FontFiles, std::less<>> files{ins<Project>().fonts};
};

// The files behind load(), and what it has given out.
class Assets {
public:
    // The file that serves a location, also by way of _any; "" when there is none. An extension given here takes the
    // place of one that the location may have.
    std::string file(std::string_view location, std::string_view extension = {});
    void missing(std::string_view location);  // logged once

    template <class T> using Kept = std::map<std::string, std::shared_ptr<const T>, std::less<>>;
    Kept<Picture> pictures;
    Kept<Sound> sounds;
    Kept<Template> templates;

    // The one that is known, or a new one from make(name, file). What cannot do without a file is null.
    template <class T, class Make>
    std::shared_ptr<const T> get(Kept<T>& kept, std::string_view location, std::string_view extension, Make make) {
        location = withoutExtension(location);
        if (auto known = kept.find(location); known != kept.end()) return known->second;
        auto& asset = kept[std::string(location)];  // null meanwhile: nothing can be a part of itself
        std::string path = file(location, extension);
        if (path.empty() && !std::is_same_v<T, Picture>)
            missing(location);
        else
            asset = std::make_shared<const T>(make(std::string(location.substr(location.rfind('/') + 1)), path));
        return asset;
    }

private:
    static std::string_view withoutExtension(std::string_view location);
    std::map<std::string, bool, std::less<>> missed_;
};
}
