/*
 * Turns records into module texts and back, and recovers what it can from damaged files.
 * LoadModule tries the newest file as a whole, then the previous one, then the readable parts of
 * each in the same order. Filling the record and running the loaded handler form one attempt, so
 * an exception from either rejects the text. If no file can be used whole and a refused one has a
 * valid check sum, loading fails instead of repairing.
 */
#include "game/save/saved_module.h"

#include "engine/base/json.h"
#include "engine/base/log.h"
#include "engine/base/services.h"
#include "game/save/check_sum.h"
#include "game/save/json_repair.h"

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
        // Unwraps one level: a member monsterInfo whose value is the text {"IsUnlock":true}
        // becomes an object with the member IsUnlock.
        value = ParseJson(value.Text);
    }
    // Parsing comes first, so malformed text throws before the record is touched. Clearing then
    // removes what an earlier, half-finished attempt left behind.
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
bool ReadIntact(const std::string& text, const detail::SavedKind& kind, void* saved, const LoadedHandler& onLoaded,
                const std::string& name, std::string& refusal)
{
    try {
        detail::ReadModule(text, kind, saved);
        if (onLoaded) onLoaded();
        return true;
    } catch (const std::exception& error) {
        Log(Level::Warning, "{0}: {1}", name, error.what());
        if (HasValidCheckSum(text)) refusal = Format("{0}: {1}", name, error.what());
        return false;
    }
}

bool ReadRepaired(const std::string& text, const detail::SavedKind& kind, void* saved, const LoadedHandler& onLoaded)
{
    const auto isAccepted = [&](const Json& json) {
        // Each candidate starts from an empty record, because a rejected one may have filled part
        // of it.
        kind.Clear(saved);
        try {
            kind.Read(saved, json);
            if (onLoaded) onLoaded();
            return true;
        } catch (const std::exception&) {
            return false;
        }
    };
    const Json repaired = RepairJson(ParseDamagedJson(text, kind.IsPlainJson), isAccepted);
    // The last candidate tried during the repair may have been a rejected one, so the final result
    // is read once more to fill the record. An object without members counts as nothing readable.
    return !repaired.Members.empty() && isAccepted(repaired);
}

}

bool detail::RestoreModule(const std::string& text, const SavedKind& kind, void* saved, const LoadedHandler& onLoaded)
{
    std::string refusal;
    // The refusal is not used here: even a text with a valid check sum goes on to the repair if it
    // is refused.
    return ReadIntact(text, kind, saved, onLoaded, "the archive", refusal) ||
           ReadRepaired(text, kind, saved, onLoaded);
}

bool detail::LoadModule(const std::string& module, const SavedKind& kind, void* saved, const LoadedHandler& onLoaded)
{
    auto& service = The<DBService>();
    const std::string name = service.GetDBFilePath(module);
    std::string refusal;
    const std::optional<std::string> newest = service.LoadNewest(module);
    if (newest && ReadIntact(*newest, kind, saved, onLoaded, name, refusal)) return true;
    const std::optional<std::string> old = service.LoadPrevious(module);
    if (old && ReadIntact(*old, kind, saved, onLoaded, name + " (previous version)", refusal)) {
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
    // Both texts are already in memory, so the renaming above does not affect the repair. The
    // newest comes first, and the parts of the two are not mixed.
    for (const auto& text : {newest, old}) {
        if (text && ReadRepaired(*text, kind, saved, onLoaded)) return true;
    }
    // Failed repairs can leave partial data, so the caller gets an empty record along with false.
    kind.Clear(saved);
    return false;
}

}
