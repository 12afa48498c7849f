#pragma once
#include "engine/base/fields.h"
#include "game/save/db_service.h"

#include <functional>

// How a module's record goes to its file and comes back, whatever happened to the file.
namespace game {

// Completes what was read, and throws when the game cannot go on with it.
using Accept = std::function<void()>;

namespace detail {
// One kind of record, for code that is compiled once.
struct SavedKind {
    void (*Clear)(void*);
    void (*Read)(void*, const engine::Json& json); // an error when anything does not fit
    std::string (*Write)(const void*);
    bool IsBare; // the "Item" module: a map without the text in text
};
// Into `saved`: the file, else the last good copy, else what the game can bear of them. False: nothing readable is
// there.
bool LoadModule(const std::string& module, const SavedKind& kind, void* saved, const Accept& accept);
bool TakeModule(const std::string& text, const SavedKind& kind, void* saved, const Accept& accept);
void ReadModule(const std::string& text, const SavedKind& kind, void* saved);
std::string ModuleText(const SavedKind& kind, const void* saved);

template <class Saved>
inline const SavedKind KindOf{
    [](void* saved) { *static_cast<Saved*>(saved) = Saved{}; },
    [](void* saved, const engine::Json& json) { engine::ReadJson(json, *static_cast<Saved*>(saved)); },
    [](const void* saved) { return engine::WriteJson(*static_cast<const Saved*>(saved)); },
    !engine::Record<Saved>,
};
}

template <class Saved>
bool LoadModule(const std::string& module, Saved& saved, const Accept& accept = nullptr)
{
    return detail::LoadModule(module, detail::KindOf<Saved>, &saved, accept);
}
template <class Saved> // what the game can bear of a text
bool TakeModule(const std::string& text, Saved& saved, const Accept& accept)
{
    return detail::TakeModule(text, detail::KindOf<Saved>, &saved, accept);
}
template <class Saved> // an error when anything does not fit
void ReadModule(const std::string& text, Saved& saved)
{
    detail::ReadModule(text, detail::KindOf<Saved>, &saved);
}
template <class Saved>
std::string ModuleText(const Saved& saved)
{
    return detail::ModuleText(detail::KindOf<Saved>, &saved);
}

}
