#include "battle/entities/EntityManager.h"

namespace DAded {
namespace {
// Walls and things of the map keep the layer of their file.
void PutOnLayer(eng::Object& figure, Group group) {
    static constexpr const char* names[]{"Hero", "Enemy", "Enemy", "Enemy", "Summon"};
    if (std::size_t(group) < std::size(names)) figure.layer = eng::layerNamed(names[std::size_t(group)]);
}
}

EntityManager::EntityManager() : bodies_([](const std::string& file) { return std::make_unique<Body>(file); }) {}

EntityManager::~EntityManager() {
    for (auto& place : places_) place.tasks.cancel();  // while all others can still be read
}

Fighter& EntityManager::Create(Group group, const std::string& figure, Vec2 at) {
    std::uint32_t place = static_cast<std::uint32_t>(places_.size());
    if (free_.empty()) {
        places_.emplace_back();
    } else {
        place = free_.front();
        free_.pop_front();
    }
    places_[place].group = group;
    Fighter& fighter = places_[place].fighter;
    fighter = {};
    fighter.id = {place, ++lives_};
    fighter.at = at;
    fighter.isActive = true;

    fighter.body = bodies_.Get(figure);
    const Body& body = *fighter.body;
    fighter.anchor = body.anchor;
    fighter.attack = body.attack;
    fighter.hit = body.hit;
    if (body.object) PutOnLayer(*body.object, group);
    if (body.collider) {
        body.collider->user = static_cast<int>(place);
        body.collider->setEnabled(true);
    }

    auto& list = lists_[std::size_t(group)];
    if (list.size() == list.capacity()) {
        std::vector<Fighter*> longer;
        longer.reserve(std::max<std::size_t>(list.size() * 2, 64));
        longer.assign(list.begin(), list.end());
        outgrown_.push_back(std::exchange(list, std::move(longer)));
    }
    list.push_back(&fighter);
    return fighter;
}

void EntityManager::Release(Fighter& fighter) {
    if (!fighter.isActive) return;
    fighter.isActive = fighter.canBeAttacked = false;
    bodies_.Release(*std::exchange(fighter.body, nullptr));
    places_[fighter.id.place].tasks.cancel();
}

void EntityManager::ReleaseAll(Group group) {
    for (Fighter* each : All(group)) Release(*each);
}

Fighter* EntityManager::Get(FighterId id) const {
    if (!id || id.place >= places_.size()) return nullptr;
    const Fighter& fighter = places_[id.place].fighter;
    return fighter.id == id ? const_cast<Fighter*>(&fighter) : nullptr;
}

Fighter* EntityManager::Owner(const eng::Collider& collider) const {
    if (collider.user < 0 || std::size_t(collider.user) >= places_.size()) return nullptr;
    const Fighter& fighter = places_[std::size_t(collider.user)].fighter;
    return fighter.body && fighter.body->collider.get() == &collider ? const_cast<Fighter*>(&fighter) : nullptr;
}

std::span<Fighter* const> EntityManager::All(Group group) const { return lists_[std::size_t(group)]; }

Fighter* EntityManager::Hero() const {
    for (Fighter* each : All(Group::Heroes))
        if (each->isActive) return each;
    return nullptr;
}

Fighter* EntityManager::Wall(ECamp camp) const {
    for (Fighter* each : All(Group::Walls))
        if (each->isActive && each->camp == camp) return each;
    return nullptr;
}

void EntityManager::Start(Fighter& fighter, eng::Task<> task) {
    if (fighter.isActive) places_[fighter.id.place].tasks.start(std::move(task));
}

// Who stands lower is nearer. Whoever gnaws at the wall is seen before its leaves, and who is carried before those
// below him.
static float DepthOf(const EntityManager& all, const Fighter& fighter) {
    constexpr float carried = 1.3f;
    if (fighter.type == EntityType::HERO && !fighter.mayCast) return fighter.at.y - carried;
    constexpr float gnaws = 1.4f, layer = .1f;  // units above the wall, and before it
    const Fighter* wall = fighter.IsMonster() ? all.Wall(fighter.camp) : nullptr;
    const float above = wall ? fighter.at.y - wall->at.y : gnaws;
    return above > 0 && above < gnaws ? wall->at.y - layer * (1 - above / gnaws) : fighter.at.y;
}

void EntityManager::PlaceBodies() {
    Each([this](Fighter& fighter) {
        if (!fighter.body || !fighter.body->object) return;
        fighter.body->object->at = {fighter.at.x, fighter.at.y, DepthOf(*this, fighter)};
        fighter.body->object->scale = {fighter.size, fighter.size};
    });
}

void EntityManager::Sweep() {
    for (auto& list : lists_)
        std::erase_if(list, [this](const Fighter* each) {
            if (each->isActive) return false;
            free_.push_back(each->id.place);
            return true;
        });
    outgrown_.clear();
}

}
