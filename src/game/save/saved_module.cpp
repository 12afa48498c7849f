#include "game/save/saved_module.h"

#include "engine/base/log.h"
#include "engine/base/services.h"

#include <memory>

namespace game {

using namespace engine;

namespace {

using Made = std::unique_ptr<void, void (*)(void*)>;
Made MakeOne(const detail::SavedKind& kind) { return Made(kind.Make(), kind.Delete); }

// What of a text still fits, key by key: of a map the good entries, else the whole key or nothing.
std::optional<std::string> Mend(std::string_view text, const detail::SavedKind& kind)
{
    OrderedMap<std::string, std::string> keys, good;
    std::vector<Problem> problems;
    try {
        if (kind.IsBare) {
            const Made map = MakeOne(kind);
            kind.Read(map.get(), text, &problems);
            return kind.Write(map.get());
        }
        keys = ModuleKeys(text);
    } catch (const std::exception&) {
        return {};
    }
    const auto fresh = ModuleKeys(WrapModule(kind.Write(MakeOne(kind).get())));
    for (const auto& [key, value] : keys) {
        const std::string* empty = fresh.Find(key);
        if (!empty) continue;
        problems.clear();
        const Made one = MakeOne(kind);
        kind.Read(one.get(), JoinKeys({{key, value}}), &problems);
        if (problems.empty())
            good.Set(key, value);
        else if (*empty == "{}")
            good.Set(key, ModuleKeys(WrapModule(kind.Write(one.get()))).Get(key));
    }
    return JoinKeys(good);
}

}

void detail::ReadModule(std::string_view text, const SavedKind& kind, void* saved)
{
    kind.Read(saved, kind.IsBare ? std::string(text) : UnwrapModule(text), nullptr);
}

std::string detail::ModuleText(const SavedKind& kind, const void* saved)
{
    std::string json = kind.Write(saved);
    return kind.IsBare ? json : WrapModule(json);
}

bool detail::LoadModule(const std::string& module, const SavedKind& kind, void* saved)
{
    auto& service = The<DBService>();
    const auto fits = [&](const std::string& text) {
        try {
            ReadModule(text, kind, MakeOne(kind).get()); // aside first: half a record is worse than none
            ReadModule(text, kind, saved);
            return true;
        } catch (const std::exception& error) {
            Log(Level::Warning, "{0}: {1}", service.GetDBFilePath(module), error.what());
            return false;
        }
    };
    std::optional<std::string> newest;
    try {
        newest = service.Load(module);
    } catch (const std::exception&) {}
    if (newest && fits(*newest)) return true;
    const std::optional<std::string> old = service.LoadOld(module);
    if (old && fits(*old)) {
        if (newest)
            service.SetAside(module, false);
        else
            service.NoteDamage(module, true); // somebody took the newest away
        return true;
    }
    if (!newest && !old) return false;
    service.SetAside(module, true);
    for (const auto& text : {newest, old}) {
        const auto mended = text ? Mend(*text, kind) : std::nullopt;
        if (!mended) continue;
        kind.Read(saved, *mended, nullptr);
        return true;
    }
    return false;
}

}
