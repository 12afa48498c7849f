#pragma once
#include "engine/base/fields.h"
#include "game/save/db_service.h"

#include <functional>

// Converts a module's record to the text of its file, and reads it back even from a damaged file.
namespace game {

// Completes the loaded data. Throws if the game cannot continue with it.
using LoadedHandler = std::function<void()>;

namespace detail {
// Functions for one type of record, so that the code in saved_module.cpp is compiled only once.
struct SavedKind {
    void (*Clear)(void*);
    void (*Read)(void*, const engine::Json& json); // throws if any value is invalid
    std::string (*Write)(const void*);
    bool IsPlainJson; // true only for the module "Item": plain JSON, without JSON inside strings
};
// Reads the file into `saved`; if it is damaged, the previous file; if that is damaged too, the readable parts of
// both. False: nothing is readable. Throws and changes no file if a file with a right check sum is refused and the
// other one cannot be used either.
bool LoadModule(const std::string& module, const SavedKind& kind, void* saved, const LoadedHandler& onLoaded);
bool RestoreModule(const std::string& text, const SavedKind& kind, void* saved, const LoadedHandler& onLoaded);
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
bool LoadModule(const std::string& module, Saved& saved, const LoadedHandler& onLoaded = nullptr)
{
    return detail::LoadModule(module, detail::KindOf<Saved>, &saved, onLoaded);
}
// Reads a text into `saved`. If parts of it are invalid, the other parts are still read.
template <class Saved>
bool RestoreModule(const std::string& text, Saved& saved, const LoadedHandler& onLoaded)
{
    return detail::RestoreModule(text, detail::KindOf<Saved>, &saved, onLoaded);
}
// Reads a text into `saved`. Throws if any value is invalid.
template <class Saved>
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
