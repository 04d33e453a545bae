#include "engine/play/commands.h"

#include "engine/play/fail.h"

#include <algorithm>
#include <cctype>
#include <fmt/ranges.h>
#include <numeric>

namespace eng {
namespace {

constexpr std::size_t mostNames = 12;

// Words in [] may be left out.
bool fits(std::string_view usage, std::size_t count) {
    constexpr std::string_view more = "…";
    std::size_t least = 0, most = 0;
    bool mayLack = false;
    for (std::size_t i = usage.find(' '); i < usage.size(); i++) {
        if (usage[i] == '[' || usage[i] == ']') mayLack = usage[i] == '[';
        if (usage[i] != ' ' || usage.substr(i + 1).starts_with(more)) continue;
        most++;
        if (!mayLack && usage[i + 1] != '[') least++;
    }
    if (!most || usage.find(more) != usage.npos) most = SIZE_MAX;
    return count >= least && count <= most;
}

// So many letters must be put in, left out or changed.
std::size_t difference(std::string_view a, std::string_view b) {
    std::vector<std::size_t> row(b.size() + 1);
    std::iota(row.begin(), row.end(), 0);
    for (std::size_t i = 0; i < a.size(); i++) {
        std::size_t corner = std::exchange(row[0], i + 1);
        for (std::size_t j = 0; j < b.size(); j++) {
            const bool same =
                std::tolower(static_cast<unsigned char>(a[i])) == std::tolower(static_cast<unsigned char>(b[j]));
            const std::size_t best = std::min({row[j] + 1, row[j + 1] + 1, corner + !same});
            corner = std::exchange(row[j + 1], best);
        }
    }
    return row.back();
}

}

void Commands::act(std::string usage, std::function<void(const Words&)> act) {
    const auto once = [](std::function<void(const Words&)> act, Words words) -> Task<> {
        act(words);
        co_return;
    };
    longAct(std::move(usage), std::bind_front(once, std::move(act)));
}

void Commands::answer(std::string usage, std::function<std::string(const Words&)> answer) {
    const auto once = [](std::function<std::string(const Words&)> answer, Words words) -> Task<std::string> {
        co_return answer(words);
    };
    longAnswer(std::move(usage), std::bind_front(once, std::move(answer)));
}

void Commands::longAct(std::string usage, std::function<Task<>(Words)> act) {
    const auto silent = [](std::function<Task<>(Words)> act, Words words) -> Task<std::string> {
        co_await act(std::move(words));
        co_return "";
    };
    longAnswer(std::move(usage), std::bind_front(silent, std::move(act)));
}

void Commands::longAnswer(std::string usage, std::function<Task<std::string>(Words)> answer) {
    auto name = usage.substr(0, usage.find(' '));
    commands_[std::move(name)] = {std::move(usage), std::move(answer), needs};
}

Task<std::string> Commands::run(std::string name, Words words) const {
    const auto found = commands_.find(name);
    if (found == commands_.end()) {
        std::vector<std::string> names;
        for (auto& [known, command] : commands_) names.push_back(known);
        fail("there is no {}; {}", name, nearest(name, std::move(names)));
    }
    auto& [usage, answer, needs] = found->second;
    if (!fits(usage, words.size())) fail("it is used so: {}", usage);
    if (needs) needs();
    try {
        co_return co_await answer(std::move(words));
    } catch (const std::logic_error&) {  // a word is missing, or is no number
        fail("it is used so: {}", usage);
    }
}

std::string Commands::help(std::string_view before) const {
    std::string text;
    for (auto& [name, command] : commands_) text += fmt::format("{}{}\n", before, command.usage);
    return text;
}

std::string nearest(std::string_view wrong, std::vector<std::string> names) {
    std::erase(names, "");
    if (names.empty()) return "there are none";
    const auto unlike = [wrong](const std::string& name) {
        const bool isPart = name.find(wrong) != name.npos || (name.size() > 2 && wrong.find(name) != wrong.npos);
        return isPart ? 0 : difference(wrong, name);
    };
    const auto like =
        std::ranges::stable_partition(names, [&](auto& name) { return unlike(name) <= wrong.size() / 3 + 1; });
    if (like.begin() != names.begin()) {
        names.erase(like.begin(), names.end());
        std::ranges::stable_sort(names, {}, unlike);
    }
    const bool more = names.size() > mostNames;
    names.resize(std::min(names.size(), mostNames));
    return fmt::format("there {} {}{}", names.size() == 1 ? "is" : "are", fmt::join(names, ", "), more ? ", …" : "");
}

}
