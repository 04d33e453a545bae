#include "engine/ui/root.h"

namespace eng::ui {
namespace {
constexpr Word<Box> boxWords[]{
    {"fill",
     [](Box& b, std::string_view v) {  // "#A", "#A,#B" from top to bottom, or "#A>#B" from left to right
         const auto divider = v.find_first_of(",>");
         b.fill = readColour(v.substr(0, divider), {0, 0, 0, 0});
         b.bottom.reset();
         if (divider != v.npos) b.bottom = readColour(v.substr(divider + 1), b.fill);
         b.sideways = divider != v.npos && v[divider] == '>';
     }},
    {"radius", [](Box& b, std::string_view v) { b.radius = readNumber(v, 0); }},
    {"line",
     [](Box& b, std::string_view v) {  // "#A", or "#A 6"
         const auto blank = v.find(' ');
         b.line = readColour(v.substr(0, blank), {0, 0, 0, 0});
         b.lineWidth = blank == v.npos ? 4 : readNumber(v.substr(blank + 1), 4);
     }},
    {"edge",
     [](Box& b, std::string_view v) {
         b.edge = readColour(v, {0, 0, 0, 0});
     }},
    {"lip",
     [](Box& b, std::string_view v) {  // "#A", or "#A 8"
         const auto blank = v.find(' ');
         b.lip = readColour(v.substr(0, blank), {0, 0, 0, 0});
         b.lipHeight = blank == v.npos ? 8 : readNumber(v.substr(blank + 1), 8);
     }},
    {"shadow",
     [](Box& b, std::string_view v) {  // "#A", "#A 20", or "#A 20 0,6": colour, how soft, where it falls
         const auto first = v.find(' '), second = first == v.npos ? first : v.find(' ', first + 1);
         b.shadow = readColour(v.substr(0, first), {0, 0, 0, 0});
         b.blur = first == v.npos ? 16 : readNumber(v.substr(first + 1, second - first - 1), 16);
         b.drop = second == v.npos ? Vec2{0, 6} : readPair(v.substr(second + 1), {0, 6});
     }},
};

constexpr Word<Pic> picWords[]{
    {"src", [](Pic& p, std::string_view v) { p.url = v; }},
    {"colour", [](Pic& p, std::string_view v) { p.colour = readColour(v, {}); }},
    {"amount", [](Pic& p, std::string_view v) { p.amount = readNumber(v, 1); }},
    {"stands", [](Pic& p, std::string_view v) { p.stands = readYes(v, false); }},
};
}

bool readBox(Box& box, std::string_view word, std::string_view value) { return readWord(box, boxWords, word, value); }

// ---- Pic ----

bool Pic::read(std::string_view word, std::string_view value) {
    return readWord(*this, picWords, word, value) || Node::read(word, value);
}

void Pic::reset() {
    clearWords(*this, picWords);
    Node::reset();
}

void Pic::display(const Shown& shown) {
    if (shown.isBool)
        Node::display(shown);
    else
        url = shown.text;
}

const Picture* Pic::picture() {
    if (pictureUrl_ != url) {
        pictureUrl_ = url;
        picture_ = url.empty() ? nullptr : ins<Ui>().picture(url);
    }
    return picture_.get();
}

float Pic::need(Axis axis) {
    auto* picture = this->picture();
    if (!picture) return 0;
    return static_cast<float>(axis == Axis::X ? picture->pixels.x : picture->pixels.y);
}

void Pic::draw(Painter& painter) {
    auto* picture = this->picture();
    if (!picture || amount <= 0) return;
    if (amount < 1) painter.clip({0, 0, width * amount, height});
    painter.picture(*picture, {0, 0, width, height}, {colour}, stands);
}

// ---- Graph ----

bool Graph::read(std::string_view word, std::string_view value) {
    if (word == "hole" || word == "effect") {
        (word == "hole" ? hole_ : effect_) = value;
        return true;
    }
    if (!readBox(look_, word, value)) return Node::read(word, value);
    colour = look_.fill;
    line = look_.line;
    radius = look_.radius;
    return true;
}

void Graph::reset() {
    look_ = {};
    colour = line = {0, 0, 0, 0};
    radius = 0;
    hole_.clear();
    effect_.clear();
    Node::reset();
}

// The place of the sibling that stays free, in its own units. Hidden, it leaves no hole.
std::optional<Rect> Graph::hole() const {
    auto* sibling = hole_.empty() || !parent() ? nullptr : parent()->child(hole_);
    if (!sibling || !sibling->shown()) return {};
    const Vec2 at = sibling->corner() - corner();
    return Rect{at.x, at.y, sibling->width, sibling->height};
}

void Graph::check() const {
    Node::check();
    if (!hole_.empty() && (!parent() || !parent()->child(hole_))) ins<Ui>().complain(*element(), "no node", hole_);
}

Node* Graph::hit(Vec2 local) {
    const auto hole = this->hole();
    return hole && hole->has(local) ? nullptr : Node::hit(local);
}

void Graph::play(std::string_view effect) {
    clear();
    Object& object = ins<Scene>().spawn(load<Template>(effect));
    object.scale = object.scale * 100;
    object.at = {width / 2, -height / 2};
    host(object);
}

void Graph::arrange(Axis axis) {
    if (axis == Axis::X || effect_.empty() || !shown()) return;
    if (!hosted_) play(effect_);
    hosted_->at = {width / 2, -height / 2};
}

void Graph::draw(Painter& painter) {
    auto box = look_;
    box.fill = colour;
    box.line = line;
    box.radius = radius;
    if (const auto hole = this->hole())
        drawAround(painter, *hole);
    else
        painter.box({0, 0, width, height}, box);
    if (hosted_) drawHosted(*hosted_, painter);
}

// Four sides, and between them the corners of the hole: the inner edge of a thick outline whose own corners lie outside
// what is seen of it.
void Graph::drawAround(Painter& painter, Rect hole) {
    constexpr float seen = 12, thick = 60, corner = 20;
    auto wider = [&](float by) { return Rect{hole.x - by, hole.y - by, hole.width + 2 * by, hole.height + 2 * by}; };
    const Rect ring = wider(seen);
    const float right = ring.x + ring.width, below = ring.y + ring.height;
    const Box dark{.fill = colour};
    painter.box({0, 0, width, ring.y}, dark);
    painter.box({0, below, width, height - below}, dark);
    painter.box({0, ring.y, ring.x, ring.height}, dark);
    painter.box({right, ring.y, width - right, ring.height}, dark);
    painter.clip(ring);
    painter.box(wider(thick), {.radius = corner + thick, .line = colour, .lineWidth = thick});
}

// The object belongs to the window from now on, whatever becomes of the scene.
void Graph::host(Object& object) {
    if (hosted() == &object) return;
    clear();
    object.setParent(nullptr, Keep::Local);
    object.hosted = true;
    ins<Scene>().keep(object);
    hosted_ = object;
}

void Graph::clear() {
    if (hosted_) hosted_->destroy();
    hosted_ = {};
}

void Graph::ended() {
    clear();
    Node::ended();
}
}
