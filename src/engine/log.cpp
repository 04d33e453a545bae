#include "engine/log.h"

#include "engine/app.h"

#include <cstdio>
#include <cxxabi.h>
#include <dlfcn.h>
#include <execinfo.h>

#include <fmt/format.h>

namespace eng {
namespace {
std::string demangled(const char* name) {
    int status{};
    std::unique_ptr<char, decltype(&std::free)> plain(abi::__cxa_demangle(name, nullptr, nullptr, &status), &std::free);
    return status == 0 ? plain.get() : name;
}

// One function a line, from the one that logged outwards.
std::string callers() {
    std::array<void*, 32> places{};
    int count = backtrace(places.data(), places.size());
    std::string text;
    for (int i = 0; i < count; i++) {
        Dl_info info{};
        if (!dladdr(places[i], &info) || !info.dli_sname) continue;
        std::string name = demangled(info.dli_sname);
        if (name.starts_with("eng::log"))
            text.clear();  // the log itself is no news
        else
            text += name + "\n";
    }
    return text;
}

// A terminal takes some bytes for commands, and servers and other players may have written any.
std::string harmless(std::string line) {
    for (std::size_t i = 0; i < line.size(); i++) {
        const auto byte = static_cast<unsigned char>(line[i]);
        if ((byte < ' ' && byte != '\n' && byte != '\t') || byte == 0x7F) line[i] = ' ';
        if (i > 0 && line[i - 1] == '\xC2' && byte < 0xA0) line[i] = '\xA0';  // U+0080 to U+009F
    }
    return line;
}
}

std::string typeName(const std::type_info& type) { return demangled(type.name()); }

void log(Level level, std::string_view text) {
    constexpr std::array names{"error", "assert", "warning", "log", "exception"};
    LogBook* book = App::logBook();
    if (book && book->onlyErrors && (level == Level::Log || level == Level::Warning)) return;
    const auto line = harmless(fmt::format("{}: {}\n", names[static_cast<std::size_t>(level)], text));
    std::fwrite(line.data(), 1, line.size(), stderr);  // it may lead to a full disk: that is no reason to end
    if (book) book->write(level, text);
}

void logFailure(std::exception_ptr failure) {
    try {
        std::rethrow_exception(failure);
    } catch (const std::exception& error) {
        log(Level::Exception, fmt::format("{}: {}", typeName(typeid(error)), error.what()));
    } catch (...) {
        log(Level::Exception, "a failure of unknown type");
    }
}

Sub onLog(LogListener listener, bool anyThread) { return App::logBook()->listen(std::move(listener), anyThread); }

Sub LogBook::listen(LogListener call, bool anyThread) {
    auto listener = std::make_shared<Listener>();
    listener->call = std::move(call);
    listener->anyThread = anyThread;
    std::lock_guard lock(mutex_);
    std::erase_if(listeners_, [](auto& old) { return !old->on; });
    listeners_.push_back(listener);
    return Sub(listener);
}

void LogBook::write(Level level, std::string_view view) {
    std::vector<std::shared_ptr<Listener>> listeners;
    {
        std::lock_guard lock(mutex_);
        if (keepsLines_) lines_.emplace_back(level, view);
        listeners = listeners_;
    }
    if (listeners.empty()) return;
    bool serious = level != Level::Log && level != Level::Warning;
    std::string text(view), stack = serious ? callers() : std::string();
    bool onMain = std::this_thread::get_id() == mainThread_;
    for (auto& listener : listeners) {
        if (onMain || listener->anyThread)
            tell(*listener, level, text, stack);
        else
            app_.post([this, listener, level, text, stack] { tell(*listener, level, text, stack); });
    }
}

void LogBook::tell(Listener& listener, Level level, const std::string& text, const std::string& stack) {
    if (!listener.on || listener.calledOn == std::this_thread::get_id()) return;
    listener.calledOn = std::this_thread::get_id();
    guarded([&] { listener.call(level, text, stack); });
    listener.calledOn = std::thread::id();
}

std::vector<std::string> LogBook::lines(Level level) const {
    std::lock_guard lock(mutex_);
    std::vector<std::string> texts;
    for (auto& [lineLevel, text] : lines_)
        if (lineLevel == level) texts.push_back(text);
    return texts;
}

Sub::Sub(std::shared_ptr<Held> held) : held_(std::move(held)) { App::count(1); }

Sub& Sub::operator=(Sub&& other) noexcept {
    if (this == &other) return *this;
    Sub old(std::move(*this));
    held_ = std::move(other.held_);
    return *this;
}

Sub::~Sub() {
    if (!held_) return;
    off();
    held_->kept = false;
}

void Sub::off() {
    if (held_ && held_->on.exchange(false)) App::count(-1);
}
}
