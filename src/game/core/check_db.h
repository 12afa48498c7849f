#pragma once
#include <map>
#include <string>
#include <string_view>

namespace game {

enum class DBCheckDataEnum { CHECKROLESKILL = 1 }; // corrections of saved data after an update

// Detects that the game was updated since the last run, and remembers this until all saved data is corrected.
class CheckDBComponent {
public:
    void SettingVersion();
    void CheckDataComplete(DBCheckDataEnum checkType, const std::string& msg);

    // Compares the versions number by number. Returns true if any number of the stored version is lower, or if a
    // version cannot be read.
    static bool IsNewVersion(std::string_view stored, std::string_view current);

private:
    std::map<DBCheckDataEnum, bool> CheckStateDic{{DBCheckDataEnum::CHECKROLESKILL, false}};
};

}
