#include "game/save/saved_module.h"

#include "engine/base/json.h"
#include "engine/base/log.h"
#include "engine/base/services.h"
#include "game/save/check_sum.h"
#include "game/save/mending.h"

#include <optional>

namespace game {

using namespace engine;

void detail::ReadModule(const std::string& text, const SavedKind& kind, void* saved)
{
    Json json = ParseJson(RemoveCheckSum(text));
    if (json.Kind != engine::JsonKind::Object) Fail("not a saved module");
    for (auto& [key, value] : json.Members) {
        if (kind.IsPlainJson) break;
        if (value.Kind != engine::JsonKind::Text) Fail("{0}: a text was expected", key);
        value = ParseJson(value.Text);
    }
    kind.Clear(saved);
    kind.Read(saved, json);
}

std::string detail::ModuleText(const SavedKind& kind, const void* saved)
{
    std::string json = kind.Write(saved);
    return kind.IsPlainJson ? json : WrapModule(json);
}

namespace {

// `refusal` receives the reason if the text is as the game wrote it, but cannot be used.
bool ReadIntact(const std::string& text, const detail::SavedKind& kind, void* saved, const Accept& accept,
                const std::string& name, std::string& refusal)
{
    try {
        detail::ReadModule(text, kind, saved);
        if (accept) accept();
        return true;
    } catch (const std::exception& error) {
        Log(Level::Warning, "{0}: {1}", name, error.what());
        if (HasRightCheckSum(text)) refusal = Format("{0}: {1}", name, error.what());
        return false;
    }
}

bool ReadRepaired(const std::string& text, const detail::SavedKind& kind, void* saved, const Accept& accept)
{
    const auto isAccepted = [&](const Json& json) {
        kind.Clear(saved);
        try {
            kind.Read(saved, json);
            if (accept) accept();
            return true;
        } catch (const std::exception&) {
            return false;
        }
    };
    const Json mended = RepairJson(ParseDamagedJson(text, kind.IsPlainJson), isAccepted);
    return !mended.Members.empty() && isAccepted(mended);
}

}

bool detail::TakeModule(const std::string& text, const SavedKind& kind, void* saved, const Accept& accept)
{
    std::string refusal;
    return ReadIntact(text, kind, saved, accept, "the archive", refusal) || ReadRepaired(text, kind, saved, accept);
}

bool detail::LoadModule(const std::string& module, const SavedKind& kind, void* saved, const Accept& accept)
{
    auto& service = The<DBService>();
    const std::string name = service.GetDBFilePath(module);
    std::string refusal;
    const std::optional<std::string> newest = service.LoadNewest(module);
    if (newest && ReadIntact(*newest, kind, saved, accept, name, refusal)) return true;
    const std::optional<std::string> old = service.LoadOld(module);
    if (old && ReadIntact(*old, kind, saved, accept, name + " (previous version)", refusal)) {
        if (newest)
            service.RenameUnusable(module, false);
        else
            service.NoteDamage(module, true); // newest file missing, previous version used
        return true;
    }
    // The save is whole, so the fault is in the game's own files. Nothing is renamed: with whole files, the same save
    // can be used again.
    if (!refusal.empty()) Fail("the game's files do not fit this save: {0}", refusal);
    if (newest || old)
        service.RenameUnusable(module, true);
    else
        service.NoteMissing(module);
    for (const auto& text : {newest, old}) {
        if (text && ReadRepaired(*text, kind, saved, accept)) return true;
    }
    kind.Clear(saved);
    return false;
}

}
