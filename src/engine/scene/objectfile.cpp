#include "engine/scene/objectfile.h"

#include "engine/scene/physics.h"
#include "engine/xml.h"

#include <fmt/format.h>

namespace eng {
namespace {
// Reads one file. Every value is tried out on a behaviour that stands nowhere, so that mistakes are named once, with
// their line, and the pictures are known before the first object appears.
struct Reader {
    const std::string& name;
    const XmlFile& file;

    Template::Node node(pugi::xml_node element) const {
        Template::Node node;
        for (pugi::xml_attribute each : element.attributes()) attribute(element, each, node);
        for (pugi::xml_node child : element.children()) {
            if (child.type() != pugi::node_element) continue;
            if (std::string_view(child.name()) == "object")
                node.children.push_back(this->node(child));
            else if (auto* kind = BehaviourKind::named(child.name()))
                node.parts.push_back(part(child, *kind));
            else
                file.complain(child, fmt::format("no such behaviour: {}", child.name()));
        }
        return node;
    }

private:
    // "{name}" stands for the name under which the file was asked for.
    std::string text(pugi::xml_attribute attribute) const {
        constexpr std::string_view mark = "{name}";
        std::string text = attribute.value();
        for (std::size_t at = 0; (at = text.find(mark, at)) != text.npos; at += name.size())
            text.replace(at, mark.size(), name);
        return text;
    }

    void attribute(pugi::xml_node element, pugi::xml_attribute attribute, Template::Node& node) const {
        std::string_view word = attribute.name();
        std::string text = this->text(attribute);
        auto read = [&]<class T>(std::optional<T>& into) { return setText(&into.emplace(), typeOf<T>(), text); };
        bool good = true;
        if (word == "name")
            node.name = text;
        else if (word == "tag")
            node.tag = text;
        else if (word == "layer")
            good = (node.layer = layerNamed(text)) >= 0;
        else if (word == "at")
            good = read(node.at);
        else if (word == "turn")
            good = read(node.turn);
        else if (word == "active")
            good = read(node.active);
        else if (word == "file")
            good = (node.base = load<Template>(text)) != nullptr;
        else if (word == "scale") {
            if (text.find(',') == text.npos) text += "," + text;
            good = read(node.scale);
        } else
            return file.complain(element, fmt::format("an object has no {}", word));
        if (!good) file.complain(element, fmt::format("{}=\"{}\" has no meaning", word, text));
    }

    Template::Part part(pugi::xml_node element, const BehaviourKind& kind) const {
        Template::Part part{.kind = &kind};
        auto sample = kind.make();
        std::unique_ptr<Behaviour> owner(sample.behaviour);
        for (pugi::xml_attribute each : element.attributes()) {
            std::string text = this->text(each);
            const Field* field = findField(kind.fields(), each.name());
            bool good = true;
            if (std::string_view(each.name()) == "enabled")
                good = setText(&part.enabled, typeOf<bool>(), text);
            else if (!field)
                file.complain(element, fmt::format("{} has no {}", kind.name, each.name()));
            else {
                if (!namesObjects(field->type())) good = setText(memberOf(sample.fields, *field), field->type(), text);
                part.values.push_back({field, text});
            }
            if (!good) file.complain(element, fmt::format("{}=\"{}\" has no meaning", each.name(), text));
        }
        return part;
    }

public:
    static bool namesObjects(const Type& type) {
        return type.kind == Type::Object || (type.kind == Type::List && type.item().kind == Type::Object);
    }
};
}

// Builds what a file describes, sets all references, and only then runs the first hooks.
struct Builder {
    struct Reference {
        void* member;
        const Type& type;
        std::string_view paths;
        Object &here, &top;
    };
    std::vector<Reference> references;
    std::vector<Behaviour*> made;

    void build(Object& object, const Template::Node& node, Object& top) {
        if (node.base) build(object, node.base->root, object);
        if (node.name) object.name = *node.name;
        if (node.tag) object.tag = *node.tag;
        object.layer = node.layer.value_or(object.layer);
        object.at = node.at.value_or(object.at);
        object.scale = node.scale.value_or(object.scale);
        object.turn = node.turn.value_or(object.turn);
        object.setActive(node.active.value_or(object.active()));
        for (const Template::Part& part : node.parts) build(object, part, top);
        for (const Template::Node& child : node.children) build(object.scene_.create("", &object), child, top);
    }

    void finish() {
        for (const Reference& each : references) set(each);
        for (Behaviour* each : made) each->object->greet(*each);
    }

private:
    void build(Object& object, const Template::Part& part, Object& top) {
        auto [behaviour, fields] = part.kind->make();
        object.attach(*behaviour, part.kind->walks);
        behaviour->setEnabled(part.enabled);
        made.push_back(behaviour);
        for (const auto& [field, text] : part.values) {
            void* member = memberOf(fields, *field);
            if (Reader::namesObjects(field->type()))
                references.push_back({member, field->type(), text, object, top});
            else
                setText(member, field->type(), text);
        }
    }

    static void set(const Reference& reference) {
        auto find = [&](std::string_view path) -> Object* {
            if (path == ".") return &reference.here;
            Object* found = reference.top.child(path);
            if (!found && !path.empty())
                log(Level::Error, fmt::format("{} names an object that is not there: {}", reference.here.name, path));
            return found;
        };
        if (reference.type.kind == Type::Object) {
            *static_cast<Ref<Object>*>(reference.member) = find(reference.paths);
            return;
        }
        std::vector<std::string_view> paths;
        for (std::string_view rest = reference.paths; !rest.empty();) {
            std::size_t end = std::min(rest.find('|'), rest.size());
            paths.push_back(rest.substr(0, end));
            rest.remove_prefix(std::min(end + 1, rest.size()));
        }
        reference.type.fill(reference.member, paths.size(),
                            [&](std::size_t i, void* item) { *static_cast<Ref<Object>*>(item) = find(paths[i]); });
    }
};

template <class T> static bool setAsset(void* member, std::string_view location) {
    auto& asset = *static_cast<std::shared_ptr<const T>*>(member);
    asset = location.empty() ? nullptr : load<T>(location);
    return location.empty() || asset;
}
bool setPicture(void* member, std::string_view location) { return setAsset<Picture>(member, location); }
bool setTemplate(void* member, std::string_view location) { return setAsset<Template>(member, location); }

const BehaviourKind* BehaviourKind::named(std::string_view name) {
    for (const BehaviourKind* each = first; each; each = each->next)
        if (each->name == name) return each;
    return nullptr;
}

template <> TemplatePtr load(std::string_view location) {
    auto& assets = ins<Assets>();
    return assets.get(assets.templates, location, ".xml", [](const std::string& name, const std::string& path) {
        XmlFile file(path);
        return Template{name, Reader{name, file}.node(file.root())};
    });
}

Object& Scene::spawn(const TemplatePtr& file, Object* parent) {
    if (!file) {
        log(Level::Error, "spawned without an object file");
        return create("", parent);
    }
    Object& root = create(file->name, parent);
    Builder builder;
    builder.build(root, file->root, root);
    root.name += "(Clone)";
    builder.finish();
    root.settle();
    return root;
}

void Scene::build(const Template& file) {
    Builder builder;
    std::vector<Object*> tops;
    for (const Template::Node& node : file.root.children) {
        tops.push_back(&create("", nullptr));
        builder.build(*tops.back(), node, world_);
    }
    builder.finish();
    for (Object* each : tops) each->settle();
}
}
