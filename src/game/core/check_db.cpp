/*
 * Keeps two saved settings, the version of the last run and a flag that saved data still needs
 * correction. SettingVersion raises the flag, and CheckDataComplete lowers it once all checks have
 * reported. SettingVersion has to run first, otherwise the flag stays raised until another check
 * reports.
 */
#include "game/core/check_db.h"

#include "engine/app/settings.h"
#include "game/core/constants.h"
#include "game/core/engine_names.h"
#include "game/core/setting_keys.h"
#include "game/core/setting_manager.h"

#include <algorithm>

namespace game {

namespace Setting = Constant::Setting;

bool CheckDBComponent::IsNewVersion(std::string_view stored, std::string_view current)
{
    const auto old = engine::Split(stored, '.'), now = engine::Split(current, '.');
    try {
        // Reads all stored parts before the lengths are compared. Otherwise a damaged "1.x" would
        // not count as outdated against a current "1".
        for (const auto part : old) ToInt(part);
        if (old.size() != now.size()) return now.size() > old.size();
        for (size_t i = 0; i < now.size(); ++i) {
            if (ToInt(old[i]) < ToInt(now[i])) return true;
        }
        return false;
    } catch (const std::exception&) {
        return true;
    }
}

void CheckDBComponent::SettingVersion()
{
    auto& settings = The<engine::Settings>();
    const std::string current = The<SettingManager>().GetGameVersion();
    // Without a stored version, as on the first run, the flag is raised too.
    if (settings.Has(Setting::Version) && !IsNewVersion(settings.Get(Setting::Version, ""), current)) return;
    settings.Set(Setting::Version, current);
    settings.Set(Setting::IsUpateDB, true);
    settings.Save();
}

void CheckDBComponent::CheckDataComplete(DBCheckDataEnum checkType, const std::string&)
{
    // A type that is not in the map is ignored, not added.
    if (const auto state = CheckStateDic.find(checkType); state != CheckStateDic.end()) state->second = true;
    if (!std::all_of(CheckStateDic.begin(), CheckStateDic.end(), [](const auto& state) { return state.second; }))
        return;
    auto& settings = The<engine::Settings>();
    if (!settings.Has(Setting::IsUpateDB)) return;
    settings.Set(Setting::IsUpateDB, false);
    settings.Save();
}

}
