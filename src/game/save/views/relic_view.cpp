/*
 * Turns relic table rows and saved relic state into values for forms. A relic id is resolved to
 * its star level row, and the property, level-up and slot views build on the item view made from
 * that row. Values are copied at construction, so a view must be built again after the save
 * changes.
 */
#include "game/save/views/relic_view.h"

#include "engine/app/tables.h"
#include "game/core/engine_names.h"
#include "game/core/queries.h"
#include "game/data/rows/heroes.h"
#include "game/data/rows/relics.h"
#include "game/save/records/activity_records.h"
#include "game/save/records/hero_records.h"

#include <algorithm>

namespace game {

VORelicItemInfo::VORelicItemInfo(const DRRelicStarLevelLib& row)
    : Id(row.Id), RelicType(row.RelicType), Quality(row.RelicQuality), RoleId(row.RelicRole),
      Star(row.RelicStar), RoleAndTalentId{row.RelicRole}
{
    // A 0 in the column means no talent. Skipping it keeps VORelicWearInfo from counting it as a
    // talent type.
    for (const int talent : row.Relicctalent) {
        if (talent != 0) RoleAndTalentId.push_back(talent);
    }
}

VORelicItemInfo::VORelicItemInfo(int relicId) : VORelicItemInfo(GetDRRelicStarLevelLibById(relicId)) {}

VORelicPropertyInfo::VORelicPropertyInfo(const VORelicItemInfo& relic) : RelicItem(relic)
{
    const DRRelicStarLevelLib& row = GetDRRelicStarLevelLibById(relic.Id);
    CombatPower = row.Reliccombatpower;
    LevelUpConsume = row.RelicRisingstar;
    // Each property is a pair of key and value in tenths of a percent: {3, 125} becomes key 3 with
    // 12.5.
    for (const Ints& property : row.RelicProperties) {
        PropertyKey.push_back(property.at(0));
        PropertyValue.push_back(float(property.at(1)) / 10);
    }
}

VORelicLevelUpInfo::VORelicLevelUpInfo(const VORelicPropertyInfo& current, int haveNumber)
    : CurrentRelicInfo(current.RelicItem), CurrentPropertyKey(current.PropertyKey),
      CurrentPropertyValue(current.PropertyValue),
      NextRelicInfo(GetDRRelicStarLevelLibById(current.RelicItem.Id).Nextlevel), HaveNumber(haveNumber),
      LevelUpConsume(current.LevelUpConsume)
{
    // Nextlevel is the id of another relic row, so the upgraded relic's properties are read the
    // same way as the current ones.
    const VORelicPropertyInfo next(NextRelicInfo);
    NextPropertyKey = next.PropertyKey;
    NextPropertyValue = next.PropertyValue;
}

VORelicFormInfo::VORelicFormInfo(const DBRelicBoxInfo& saved) : BoxLevel(saved.BoxLevel), CurrentExp(saved.CurrentExp)
{
    const auto levels = GetAllRelicBoxLevelLib();
    // Takes the top level from the last row, so the rows must be in ascending order of level.
    if (!levels.empty()) TotalLevel = levels.back()->RelicChestlevel;
    if (const DRRelicBoxLevelLib* next = GetRelicBoxLevelLibByLevel(BoxLevel + 1)) TotalExp = next->BoxExp;
    NormalBoxKeyNumber = GetItemNum(CopperKeyId);
    AdvancedBoxKeyNumber = GetItemNum(SilverKeyId);
    NobleBoxKeyNumber = GetItemNum(GoldKeyId);
}

VORelicBoxLevelRewardInfo::VORelicBoxLevelRewardInfo(int boxId, int level, const DBRelicBoxInfo& saved)
    : BoxId(boxId), BoxLevel(level)
{
    const bool isTaken = Contains(saved.BoxLevleReward, level);
    // The level is tested before the taken list. With box level 5, reward 6 is NotReached, while
    // reward 3 is Taken if listed and Ready if not.
    RewardStatus = saved.BoxLevel < level ? NotReached : isTaken ? Taken : Ready;
}

VORelicRoleInfo::VORelicRoleInfo(const DBNewRoleInfo& saved)
    : RoleId(saved.roleId), RoleProfession(GetDRRoleBaseNew(saved.roleId).RoleProfession), RoleLevel(saved.roleLevel),
      RoleStar(saved.roleStar)
{}

VORelicGridInfo::VORelicGridInfo(const DBRelicGridInfo& saved) : GridId(saved.Id), GridStatus(saved.Status)
{
    const DRRelicGridLib& row = GetRelicGridLibById(saved.Id);
    if (GridStatus == DBRelicGridInfo::Locked) {
        UnlockLevel = row.UnlockLevel;
        UnlockDiamond = row.UnlockDiamond;
    }
    // Other slots keep a relic with Id 0 and an empty talent list.
    if (GridStatus == DBRelicGridInfo::Filled) RelicInfo = VORelicItemInfo(saved.RelicId);
}

VORelicWearInfo::VORelicWearInfo(const std::vector<DBRelicGridInfo>& saved)
{
    for (const DBRelicGridInfo& grid : saved) {
        if (!engine::Rows<DRRelicGridLib>().Find(grid.Id)) continue; // slot removed from the table, kept in the save
        const VORelicItemInfo& relic = GridList.emplace_back(grid).RelicInfo;
        // Index 0 holds the hero's id, so talents start at 1. A slot without a relic has an empty
        // list and adds nothing.
        for (size_t i = 1; i < relic.RoleAndTalentId.size(); ++i) {
            const auto type = RelicTalentTypeEnum(relic.RoleAndTalentId[i]);
            const auto known = std::find_if(AllRelicTalent.begin(), AllRelicTalent.end(),
                                            [type](const auto& talent) { return talent.RelicTalenType == type; });
            // The first relic with a talent creates its entry with a count of 1; two relics
            // sharing a talent give one entry with CurrentNumber 2.
            if (known == AllRelicTalent.end())
                AllRelicTalent.push_back({type, 1, GetHighestRelicTalentLibByType(type).Talentunlocked});
            else
                known->AddNumber();
        }
    }
}

// The talent type is read from the first step, so steps must not be empty.
VORelicTalentPopupInfo::VORelicTalentPopupInfo(RowList<DRRelicTalentLib> steps, int worn)
    : RelicTalentType(steps.front()->Talenttype)
{
    for (const DRRelicTalentLib* step : steps) {
        // Percentages are stored in tenths, so 55 is shown as 5.5; other values stay as they are.
        // With 3 relics worn, a step that needs 2 is achieved and one that needs 4 is not.
        const auto value = float(step->Talentvalue);
        AdditionList.push_back({step->Talentunlocked,
                                step->TalentNumericType == step->Percentage ? value / 10 : value,
                                worn >= step->Talentunlocked});
    }
}

}
