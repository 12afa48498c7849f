#pragma once
#include "engine/base/fields.h"
#include "game/save/db_service.h"

// How a module's record goes to its file and comes back, whatever happened to the file.
namespace game {

namespace detail {
// One kind of record, for code that is compiled once.
struct SavedKind {
    void* (*Make)();
    void (*Delete)(void*);
    void (*Read)(void*, std::string_view json, std::vector<engine::Problem>* problems);
    std::string (*Write)(const void*);
    bool IsBare; // the "Item" module: a map without the text in text
};
// Into `saved`: the file, else the last good copy, else what of them still fits. False: nothing readable is there.
bool LoadModule(const std::string& module, const SavedKind& kind, void* saved);
void ReadModule(std::string_view text, const SavedKind& kind, void* saved); // an error when anything does not fit
std::string ModuleText(const SavedKind& kind, const void* saved);

template <class Saved>
inline const SavedKind KindOf{
    [] { return static_cast<void*>(new Saved); },
    [](void* saved) { delete static_cast<Saved*>(saved); },
    [](void* saved, std::string_view json, std::vector<engine::Problem>* problems) {
        engine::ReadJson(json, *static_cast<Saved*>(saved), engine::Names::Loose, problems);
    },
    [](const void* saved) { return engine::WriteJson(*static_cast<const Saved*>(saved)); },
    !engine::Record<Saved>,
};
}

template <class Saved>
bool LoadModule(const std::string& module, Saved& saved)
{
    return detail::LoadModule(module, detail::KindOf<Saved>, &saved);
}
template <class Saved>
void ReadModule(std::string_view text, Saved& saved)
{
    detail::ReadModule(text, detail::KindOf<Saved>, &saved);
}
template <class Saved>
std::string ModuleText(const Saved& saved)
{
    return detail::ModuleText(detail::KindOf<Saved>, &saved);
}

}
