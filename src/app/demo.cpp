#include "app/demo.h"

#include "engine/play.h"

using namespace eng;

namespace demo {
namespace {
constexpr float kWall = -1.9f;  // how far pests come
constexpr float kTop = 10.5f;   // where they come from, just out of sight
constexpr int kPests = 32;

struct Figure {
    std::string name, trade;
};
const std::vector<Figure> kHeroes{{"Sunny", "warms the others"}, {"Radish", "throws straight"},
                                  {"Cobbert", "pops in rows"},   {"Ember", "never cools down"},
                                  {"Bulb", "makes them cry"},    {"Prickle", "holds the line"},
                                  {"Truffle", "knows the soil"}, {"Brocco", "stands firm"}};
const std::vector<Figure> kPestKinds{{"Nibbler", "eats leaves"},   {"Slimer", "in no hurry"},
                                     {"Marcher", "never alone"},   {"Shellback", "hard to hurt"},
                                     {"Hopper", "comes and goes"}, {"Grumble", "hates gardens"}};

struct Score {
    int beaten{};
};
}

// Comes down the meadow and gnaws at the wall until a seed hits it; then it begins anew at the top.
class Pest : public Behaviour {
public:
    float speed{1};
    bool beaten{};

    void onStart() override { object->get<Clips>()->loop("walk"); }

    void onUpdate(float dt) override {
        if (beaten) return;
        auto& clips = *object->get<Clips>();
        if (object->at.y > kWall)
            object->at.y -= speed * dt;
        else if (clips.current() != "attack")
            clips.loop("attack");
        object->at.z = object->at.y;
    }

    void hit() {
        beaten = true;
        ins<Score>().beaten++;
        tasks.start(comeAgain());
    }

private:
    Task<> comeAgain() {
        auto& clips = *object->get<Clips>();
        clips.play("dead", true);
        co_await delay(900);
        object->at = {ins<Random>().real(-4.6f, 4.6f), kTop + ins<Random>().real(0, 3)};
        clips.loop("walk");
        clips.play("born");
        beaten = false;
    }
};
BEHAVIOUR(Pest, speed)

// Throws a seed at the pest that has come nearest to the wall.
class Thrower : public Behaviour {
public:
    void onStart() override { tasks.start(defend()); }

private:
    Task<> defend() {
        while (true) {
            co_await delay(ins<Random>().number(1200, 3400));
            Pest* nearest = nullptr;
            for (auto* object : ins<Scene>().tagged("Monster")) {
                auto* pest = object->get<Pest>();
                if (!pest || pest->beaten || object->at.y > 6) continue;
                if (!nearest || distance(*object) < distance(*nearest->object)) nearest = pest;
            }
            if (nearest) throwAt(*nearest);
        }
    }
    float distance(const Object& pest) const { return (pest.worldAt() - object->worldAt()).length(); }

    void throwAt(Pest& pest) {
        object->get<Clips>()->play("attack");
        auto& seed = ins<Scene>().create("Seed");
        auto& sprite = seed.add<Sprite>();
        sprite.picture = load<Picture>("seed");
        sprite.size = {.5f, .5f};
        sprite.sort.layer = sortLayer("PlayerBullet");
        auto from = object->worldAt() + Vec3{0, .8f};
        Ref<Pest> target = pest;
        tween(seed, .45f,
              [&seed, from, target](float part) {
                  if (!target) return;
                  auto to = target->object->worldAt() + Vec3{0, .5f};
                  seed.at = from + (to - from) * part + Vec3{0, 6 * part * (1 - part)};
                  seed.turn = part * 720;
              })
            .ease(Ease::Linear)
            .onDone([&seed, target] {
                if (target && !target->beaten) target->hit();
                seed.destroy();
            });
    }
};
BEHAVIOUR(Thrower)

namespace {
// The heroes or the pests, one card each.
struct BookWindow : ui::Window {
    std::string title;
    const std::vector<Figure>* figures{};

    BookWindow() { name = "Book"; }
    bool load() override { return (content = ins<ui::Ui>().create("ui://Field/Book")) != nullptr; }
    void playShow() override {
        content->set("page/title", title);
        content->get<ui::List>("page/list").setItems(*figures, [](ui::Component& card, const Figure& figure) {
            card.set({{"title", figure.name}, {"trade", figure.trade}, {"icon", figure.name}});
        });
        content->transition("Open").play();
    }
    void onHidden() override { destroy(); }
};

struct FieldWindow : ui::Window {
    FieldWindow() { name = "Field"; }
    bool load() override {
        auto& ui = ins<ui::Ui>();
        return ui.loadPackage("Field") && (content = ui.create("ui://Field/Main"));
    }
    void onInit() override {
        content->get("btn_heroes").click.add([this] { open("Heroes", kHeroes); });
        content->get("btn_pests").click.add([this] { open("Pests", kPestKinds); });
    }
    void onUpdate(float) override { content->set("top/text_beaten", ins<Score>().beaten); }

    void open(std::string title, const std::vector<Figure>& figures) {
        auto& book = *new BookWindow;
        book.title = std::move(title);
        book.figures = &figures;
        book.show();
    }
};

Object& place(const std::string& location, std::string_view under, Vec2 at) {
    auto& scene = ins<Scene>();
    auto& object = scene.spawn(load<Template>(location), scene.find(under));
    object.at = {at, at.y};
    return object;
}

Task<> fillField() {
    auto& scene = ins<Scene>();
    auto loading = scene.load("Scenes/Field");
    co_await until([loading] { return loading->done; });

    for (float x = -5.4f; x < 5.5f; x += .9f) place("Prefabs/Wall", "Wall", {x, 0});
    for (std::size_t i = 0; i < kHeroes.size(); i++) {
        Vec2 at{-3.9f + 2.6f * static_cast<float>(i % 4), i < 4 ? -4.6f : -6.4f};
        place("Prefabs/X_Prefab/Heros/" + kHeroes[i].name, "Heroes", at).add<Thrower>();
    }
    auto& random = ins<Random>();
    for (int i = 0; i < kPests; i++) {
        auto& kind = kPestKinds[static_cast<std::size_t>(random.number(0, static_cast<int>(kPestKinds.size())))];
        auto& pest =
            place("Prefabs/X_Prefab/Monsters/" + kind.name, "Pests", {random.real(-4.6f, 4.6f), random.real(-1, kTop)});
        float size = random.real(.75f, 1.05f);
        pest.scale = {size, size};
        pest.add<Pest>().speed = random.real(.4f, 1.1f);
    }
}
}

void open() {
    ins<Play>().value("beaten", [](const Play::Words&) { return std::to_string(ins<Score>().beaten); });
    App::current().tasks.start(fillField());
    (new FieldWindow)->show();
}
}
