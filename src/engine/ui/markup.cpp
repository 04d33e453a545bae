#include "engine/ui/markup.h"

#include "engine/ui/layout.h"

namespace eng::ui {
namespace {
// The value of one word inside a tag: align='center', width=50%.
std::string_view valueOf(std::string_view tag, std::string_view word) {
    for (auto at = tag.find(word); at != tag.npos; at = tag.find(word, at + 1)) {
        auto rest = tag.substr(at + word.size());
        if (at == 0 || tag[at - 1] != ' ' || !rest.starts_with('=')) continue;
        rest.remove_prefix(1);
        const char quote = rest.empty() ? ' ' : rest.front();
        if (quote != '\'' && quote != '"') return rest.substr(0, rest.find(' '));
        rest.remove_prefix(1);
        return rest.substr(0, rest.find(quote));
    }
    return {};
}

class MarkupReader {
public:
    explicit MarkupReader(const TextLook& look) : looks_{{"", look}} {}

    std::vector<Span> read(std::string_view text) {
        while (!text.empty()) {
            const auto open = std::min(text.find_first_of("[<"), text.size());
            letters_ += text.substr(0, open);
            text.remove_prefix(open);
            if (text.empty()) break;
            const auto close = text.find(text.front() == '[' ? ']' : '>');
            if (close != text.npos && tag(text.front(), text.substr(1, close - 1))) {
                text.remove_prefix(close + 1);
            } else {
                letters_ += text.front();
                text.remove_prefix(1);
            }
        }
        flush();
        return std::move(spans_);
    }

private:
    bool tag(char bracket, std::string_view tag) {
        const auto name = tag.substr(0, tag.find_first_of("= "));
        if (bracket == '[') {
            if (name == "/color" || name == "/size") return close(name.substr(1)), true;
            if (name == "color") {
                auto value = tag.substr(std::min(name.size() + 1, tag.size()));
                const auto comma = value.find(',');
                auto& look = open(name);
                look.colour = readColour(value.substr(0, comma), look.colour);
                look.bottom.reset();
                if (comma != value.npos) look.bottom = readColour(value.substr(comma + 1), look.colour);
                return true;
            }
            if (name != "size") return false;
            auto& look = open(name);
            look.size =
                std::clamp(readNumber(tag.substr(std::min(name.size() + 1, tag.size())), look.size), 1.f, 400.f);
            return true;
        }
        if (name == "br" || name == "br/") return letters_ += '\n', true;
        if (name == "/p") {
            newLine();
            return close("p"), true;
        }
        if (name == "p") {
            newLine();
            const auto align = valueOf(tag, "align");
            auto& look = open(name);
            if (!align.empty()) look.align = align == "center" ? .5f : align == "right" ? 1.f : 0.f;
            return true;
        }
        if (name != "img") return false;
        flush();
        Span picture{"", looks_.back().second, std::string(valueOf(tag, "src")), std::string(valueOf(tag, "width")),
                     std::string(valueOf(tag, "height"))};
        if (!picture.picture.empty()) spans_.push_back(std::move(picture));
        return true;
    }

    // A paragraph stands on lines of its own.
    void newLine() {
        const bool atStart =
            letters_.empty() ? spans_.empty() || spans_.back().text.ends_with('\n') : letters_.ends_with('\n');
        if (!atStart) letters_ += '\n';
    }

    TextLook& open(std::string_view name) {
        flush();
        looks_.emplace_back(name, looks_.back().second);
        return looks_.back().second;
    }

    void close(std::string_view name) {
        flush();
        if (looks_.size() > 1 && looks_.back().first == name) looks_.pop_back();
    }

    void flush() {
        if (!letters_.empty()) spans_.push_back({std::exchange(letters_, {}), looks_.back().second, {}, {}, {}});
    }

    std::vector<std::pair<std::string_view, TextLook>> looks_;
    std::vector<Span> spans_;
    std::string letters_;
};
}

std::vector<Span> readMarkup(std::string_view text, const TextLook& look) { return MarkupReader(look).read(text); }
}
