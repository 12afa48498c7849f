#include "game/save/saved_feature.h"

#include "engine/base/services.h"
#include "game/save/red_tags.h"

namespace game {

using engine::The;

bool SavedBase::SaveModule(bool refreshRedTags) const
{
    if (refreshRedTags) The<RedTags>().RefreshRedTag();
    return The<DBService>().Save(m_Module, ModuleText());
}

engine::OrderedMap<std::string, std::string> ArchiveTexts(const std::vector<SavedBase*>& features)
{
    engine::OrderedMap<std::string, std::string> texts;
    for (const SavedBase* feature : features) texts.Set(feature->Module(), feature->ModuleText());
    return texts;
}

bool RestoreArchive(const std::vector<SavedBase*>& features,
                    const engine::OrderedMap<std::string, std::string>& texts, std::string& reason)
{
    engine::OrderedMap<std::string, std::string> known; // an archive names no files but ours
    for (const SavedBase* feature : features) {
        const std::string* text = texts.Find(feature->Module());
        if (!text) continue; // older than the feature
        known.Set(feature->Module(), *text);
        try {
            feature->TryText(*text);
        } catch (const std::exception& error) {
            reason = feature->Module() + ": " + error.what();
            return false;
        }
    }
    if (!The<DBService>().Replace(known, reason)) return false;
    for (SavedBase* feature : features) {
        if (const std::string* text = known.Find(feature->Module())) feature->TakeText(*text);
    }
    return true;
}

}
