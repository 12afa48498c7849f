/*
 * Saves a feature's data through the save service with a check sum, and moves the data of many
 * features to and from an archive. RestoreArchive first validates the texts, then replaces the
 * files in one call, and only then loads the texts into the features, so a refused archive leaves
 * the running game as it was.
 */
#include "game/save/saved_feature.h"

#include "engine/app/settings.h"
#include "engine/base/services.h"
#include "game/core/red_tags.h"
#include "game/save/check_sum.h"

namespace game {

using engine::The;

std::string SavedBase::FileText() const
{
    return AddCheckSum(ModuleText(), m_Module == "Item" ? CheckSumKind::Bag : CheckSumKind::Module);
}

bool SavedBase::SaveModule(bool refreshRedTags) const
{
    // Only sets a flag; the questions behind the dots are asked later, so many saves in a row do
    // not repeat them.
    if (refreshRedTags) The<RedTags>().RefreshRedTag();
    return The<DBService>().Save(m_Module, FileText());
}

void SavedBase::SaveModuleSoon() const { The<DBService>().SaveSoon(m_Module, FileText()); }

ArchivedTexts CollectArchivedTexts(const std::vector<SavedBase*>& features)
{
    ArchivedTexts texts;
    for (const SavedBase* feature : features) texts.Set(feature->Module(), feature->ModuleText());
    return texts;
}

bool RestoreArchive(const std::vector<SavedBase*>& features, const ArchivedTexts& texts, std::string& reason,
                    const ArchivedTexts& settings)
{
    ArchivedTexts known; // archived modules that this version of the game knows
    for (const SavedBase* feature : features) {
        const std::string* text = texts.Find(feature->Module());
        if (!text) continue; // the archive is older than this feature
        known.Set(feature->Module(), *text);
        try {
            // Works on a temporary record, so an invalid text in the last feature leaves the
            // earlier features unchanged.
            feature->ValidateText(*text);
        } catch (const std::exception& error) {
            reason = feature->Module() + ": " + error.what();
            return false;
        }
    }
    DBService::Files others;
    if (!settings.IsEmpty()) others.emplace_back(engine::Settings::FileName, engine::WriteJson(settings));
    if (!The<DBService>().Replace(known, others)) {
        reason = "the files could not be written";
        return false;
    }
    if (!settings.IsEmpty()) The<engine::Settings>().ReplaceAll(settings);
    for (SavedBase* feature : features) {
        // A feature that the archive does not contain is skipped and keeps its current data.
        if (const std::string* text = known.Find(feature->Module())) feature->LoadText(*text);
    }
    return true;
}

}
