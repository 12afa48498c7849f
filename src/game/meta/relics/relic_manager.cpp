/*
 * Keeps the player's relics and the slots in which heroes wear them, and derives the bonuses from
 * both. Changes go to m_Saved first; then UpdateBonuses rebuilds the cache per hero, Save stores
 * the data and events tell the pages. The queries and red dots read mostly from that cache, so a
 * change without a rebuild leaves them outdated. A worn relic is recorded twice, in its slot and
 * by its Wear flag, and both have to change together. Loading trusts the slots and restores the
 * flags from them.
 */
#include "game/meta/relics/relic_manager.h"

#include "engine/app/forms.h"
#include "engine/app/tables.h"
#include "engine/app/texts.h"
#include "game/battle/actors/role_chips.h"
#include "game/core/common_utility.h"
#include "game/core/db_modules.h"
#include "game/core/engine_names.h"
#include "game/core/enums/items.h"
#include "game/core/form_ids.h"
#include "game/core/queries.h"
#include "game/core/red_dots.h"
#include "game/core/red_tags.h"
#include "game/data/rows/heroes.h"
#include "game/data/rows/relics.h"
#include "game/meta/function_unlock.h"
#include "game/meta/heroes/new_role_manager.h"
#include "game/meta/items/item_events.h"
#include "game/meta/items/item_manager.h"
#include "game/save/known_rows.h"
#include "game/save/views/role_view.h"
#include "game/sdk/reports.h"

#include <algorithm>
#include <tuple>

namespace game {

namespace {

using enum DBRelicGridInfo::State;
// Id of the relic that a new save starts with.
constexpr int FirstRelic = 21601;

// Returns null if the tables have no such relic. Code that walks over saved ids uses this, since a
// save may hold ids that the tables lack.
const DRRelicStarLevelLib* RowOf(int relicId) { return engine::Rows<DRRelicStarLevelLib>().Find(relicId); }

}

// ---- Save

RelicManager::RelicManager() : SavedFeature(Constant::DBModule::Relic) {}

// Goes through AddRelic, so the bonuses of the first relic are there at once.
void RelicManager::CreateData() { AddRelic({{FirstRelic, 1}}); }

// Repairs the loaded save. Relics without a table row stay in it. Whether a relic is worn follows from the slots.
void RelicManager::OnLoaded()
{
    for (auto& [id, relic] : m_Saved.AllHaveRelic) {
        // Clears the worn flag of each relic and turns a negative count into 0. The loop over the
        // slots sets the flag again where it is deserved.
        relic = {id, std::max(relic.HaveNumber, 0), false};
        FindRowOrLog<DRRelicStarLevelLib>("relic", id);
    }
    for (auto& [role, grids] : m_Saved.GridInfo) {
        // One set per hero, because the limit of one relic per type applies within a hero.
        std::set<int> wornTypes;
        for (DBRelicGridInfo& grid : grids) {
            if (grid.Status == Locked) continue;
            // A relic without a table row leaves its slot empty. The slot keeps the id, for tables that have the
            // relic.
            grid.Status = RowOf(grid.RelicId) ? Filled : Empty;
            if (grid.Status == Empty) continue;
            // Creates the entry if the save lacks it. A relic in a slot counts as at least one
            // copy, so a stored count of 0 becomes 1.
            DBRelicInfo& relic = m_Saved.AllHaveRelic[grid.RelicId];
            relic = {grid.RelicId, std::max(relic.HaveNumber, 1), true};
            // While the tables did not have this relic, the hero may have put on another one of its type.
            if (!wornTypes.insert(RowOf(grid.RelicId)->RelicType).second) TakeOff(grid);
        }
    }
    // Gives owned heroes the slots that the save does not have yet, for example after the slot
    // table has grown.
    for (const VORelicRoleInfo& role : GetRelicRoleInfo()) UnlockReachedGrids(role.RoleId);
    for (const auto type :
         {RelicTalentTypeEnum::KillMonster, RelicTalentTypeEnum::AddAttackValue, RelicTalentTypeEnum::AddSkillLevel})
        m_Saved.RelicTalentRed[int(type)];
    // Has to come last, because it reads the counts and slots repaired above.
    UpdateBonuses();
}

void RelicManager::Subscribe()
{
    // These handlers let other features ask for relic bonuses without knowing this class. They
    // belong to m_Scope, as do the event subscriptions below.
    game::GetRelicCombatpowerAddition.SetHandler(m_Scope,
                                                 [this](int roleId) { return GetRelicCombatpowerAddition(roleId); });
    game::GetRoleRelicTalentAddition.SetHandler(m_Scope, [this](int roleId, int type) {
        return GetRoleRelicTalentAddition(roleId, RelicTalentTypeEnum(type));
    });
    game::GetRelicPropertyAddition.SetHandler(m_Scope,
                                              [this](int roleId) { return GetRelicPropertyAddition(roleId); });
    game::GetRoleRelicNum.SetHandler(m_Scope, [this](int roleId) { return GetRoleRelicNum(roleId); });

    // UnlockReachedGrids does not save, so the event handlers do it here.
    const auto unlockGrids = [this](int roleId) {
        UnlockReachedGrids(roleId);
        Save();
    };
    m_Scope.On<DBRoleUnlockEvent>([unlockGrids](const auto& event) {
        // This event also reports failed attempts, which must not add slots.
        if (event.ResponseResult == DBResponseResultEnum::SUCCESS) unlockGrids(event.RoleId);
    });
    m_Scope.On<DBRoleLevelUpEvent>([unlockGrids](const auto& event) { unlockGrids(event.RoleId); });
    m_Scope.On<DBRoleBreakThroughEvent>([unlockGrids](const auto& event) { unlockGrids(event.RoleId); });

    auto& dots = The<RedTags>();
    // Shared by the checks below, so no relic hint appears while the feature is still locked.
    const auto areRelicsUnlocked = [] { return IsUnlocked(Function::Relic); };
    dots.Check(RedDots::RelicBoxKeyOwned, [this, areRelicsUnlocked] {
        return areRelicsUnlocked() && (HasRelicBoxKey() || HasBoxLevelReward());
    });
    dots.CheckRole(RedTagTypeEnum::RelicGrid, [this, areRelicsUnlocked](int role) -> RedTags::CheckResult {
        return areRelicsUnlocked() && RoleIsRelicWear(role);
    });
    dots.CheckRole(RedTagTypeEnum::RelicLevelUp, [this, areRelicsUnlocked](int role) -> RedTags::CheckResult {
        return areRelicsUnlocked() && CanRelicLevelUp(role);
    });
    for (int i = 0; i < 3; ++i) {
        // Counts up both enums in step, which requires the three talent types and the three tags
        // to have consecutive values in the same order.
        const auto talent = RelicTalentTypeEnum(int(RelicTalentTypeEnum::KillMonster) + i);
        dots.CheckRole(int(RedTagTypeEnum::RelicTalent1) + i,
                       [this, areRelicsUnlocked, talent](int role) -> RedTags::CheckResult {
                           return areRelicsUnlocked() && ShowRelicTalentRedtag(role, talent);
                       });
    }
}

// ---- Slots

// Adds missing slots for an owned hero and unlocks those that the hero's level allows.
void RelicManager::UnlockReachedGrids(int roleId)
{
    const DBNewRoleInfo* role = The<NewRoleManager>().GetDBRoleInfo(roleId);
    if (!role) return;
    // Creates the slot list for a hero who has none yet.
    auto& grids = m_Saved.GridInfo[roleId];
    for (const DRRelicGridLib* row : GetAllRelicGridLib()) {
        DBRelicGridInfo* grid = FindGrid(roleId, row->Id);
        // Adding a slot can move the others in memory, so the pointer is used within this round
        // and looked up anew in the next.
        if (!grid) grid = &grids.emplace_back(DBRelicGridInfo{row->Id});
        // Touches locked slots only, so a slot bought early with diamonds keeps its relic.
        if (grid->Status != Locked || role->roleLevel < row->UnlockLevel) continue;
        grid->Status = Empty;
        Fire(DBRelicGridUnlockEvent{});
    }
}

DBRelicGridInfo* RelicManager::FindGrid(int roleId, int gridId)
{
    auto* grids = m_Saved.GridInfo.Find(roleId);
    if (!grids) return nullptr;
    const auto grid = std::find_if(grids->begin(), grids->end(), [&](const auto& item) { return item.Id == gridId; });
    // Points into the saved list. It must not be kept across a call that adds slots.
    return grid == grids->end() ? nullptr : &*grid;
}

DBRelicGridInfo* RelicManager::FindGridOf(const DRRelicStarLevelLib& relic)
{
    // Searches just the hero to whom the relic belongs, as RelicWear puts it nowhere else. Null
    // means that the relic is not worn.
    for (DBRelicGridInfo& grid : m_Saved.GridInfo[relic.RelicRole]) {
        if (grid.Status == Filled && grid.RelicId == relic.Id) return &grid;
    }
    return nullptr;
}

void RelicManager::UnlockGridByDiamond(int roleId, int gridId)
{
    DBRelicGridInfo* grid = FindGrid(roleId, gridId);
    // A slot that is already open is left alone, so it cannot be paid for twice.
    if (!grid || grid->Status != Locked) return;
    const Reward price{ItemReward, int(ItemIdEnum::Diamond), GetRelicGridLibById(gridId).UnlockDiamond};
    auto& items = The<ItemManager>();
    // A price below 1 counts as not for sale and is answered like a lack of diamonds, instead of
    // giving the slot away.
    if (price.Count < 1 || items.FindMissing({price}))
        return Fire(DBRelicGridUnlockEvent{{DBResponseResultEnum::FAILURE}});
    // Lasts until the end of the method and covers both the saved slot and the payment.
    const DBService::Transaction purchase;
    grid->Status = Empty;
    Save();
    items.Pay({price}, "解锁遗物格");
    Fire(DBRelicGridUnlockEvent{});
    CommonUtility::FlyUIText(engine::Text("text_relics_unlock"));
}

// ---- Relics

void RelicManager::AddRelic(const std::vector<AddRelicData>& relics)
{
    for (const AddRelicData& added : relics) {
        DBRelicInfo& relic = m_Saved.AllHaveRelic[GetDRRelicStarLevelLibById(added.RelicId).Id];
        // Adds to the copies already owned, so 2 and 3 give 5. The flag can be set here but not
        // cleared: a further copy of a worn relic leaves it worn.
        relic = {added.RelicId, relic.HaveNumber + added.Number, relic.Wear || added.Wear};
        Fire(ItemReport{true, added.RelicId, added.Number, "获得遗物", ItemReport::Relic});
    }
    // Saving is left to the caller, which may have more to change first.
    UpdateBonuses();
    Fire(DBRelicAddEvent{relics});
}

void RelicManager::TakeOff(DBRelicGridInfo& grid)
{
    // Updates both records of the worn relic. Bonuses and saving are left to the caller, so that
    // RelicWear can take off several relics and do this once.
    if (DBRelicInfo* relic = m_Saved.AllHaveRelic.Find(grid.RelicId)) relic->Wear = false;
    grid.Status = Empty;
    grid.RelicId = 0;
}

void RelicManager::RelicWear(int relicId, int gridId)
{
    const DRRelicStarLevelLib& row = GetDRRelicStarLevelLibById(relicId);
    // The hero comes from the relic's row, so a relic cannot end up with another hero.
    DBRelicGridInfo* grid = FindGrid(row.RelicRole, gridId);
    if (GetHaveRelicNumber(relicId) < 1 || !grid || grid->Status == Locked) return;
    for (DBRelicGridInfo& other : m_Saved.GridInfo[row.RelicRole]) {
        if (other.Status != Filled) continue;
        // Frees the target slot and any slot with a relic of the same type, which keeps a hero at
        // one relic per type. A filled slot has a table row, so the lookup can be dereferenced.
        if (&other == grid || RowOf(other.RelicId)->RelicType == row.RelicType) TakeOff(other);
    }
    grid->Status = Filled;
    grid->RelicId = relicId;
    // Must follow the loop: if the relic moves from another slot, TakeOff has just cleared this
    // flag. The entry exists because the count was checked above.
    m_Saved.AllHaveRelic.Find(relicId)->Wear = true;
    UpdateBonuses();
    Save();
    Fire(ClickReport{0, Format("{0}英雄佩戴遗物", row.RelicRole), 1});
    Fire(DBRelicWearEvent{relicId});
}

void RelicManager::RelicUninstall(int relicId)
{
    DBRelicGridInfo* grid = FindGridOf(GetDRRelicStarLevelLibById(relicId));
    // Nothing is saved or fired for a relic that is not worn.
    if (!grid) return;
    TakeOff(*grid);
    UpdateBonuses();
    Save();
    Fire(DBRelicUnstallEvent{relicId});
}

// If a hero wears the relic of `row`, the result of the merge replaces it.
AddRelicData RelicManager::Merge(const DRRelicStarLevelLib& row, int used, int made, const char* reason)
{
    // The caller must have checked that the relic is owned and that `used` copies are there,
    // because neither is tested here.
    DBRelicInfo& relic = *m_Saved.AllHaveRelic.Find(row.Id);
    relic.HaveNumber -= used;
    Fire(ItemReport{false, row.Id, used, reason, ItemReport::Relic});
    // The slot is searched while it still holds the old id. It then points to the next level
    // before that relic is added, so FinishMerge has to follow.
    DBRelicGridInfo* grid = FindGridOf(row);
    if (grid) grid->RelicId = row.Nextlevel;
    relic.Wear = false;
    // The last value tells AddRelic to mark the new relic as worn, matching the slot.
    return {row.Nextlevel, made, grid != nullptr};
}

void RelicManager::FinishMerge(const std::vector<AddRelicData>& relics)
{
    // Adding the results also rebuilds the bonuses, which by now include the slots changed in
    // Merge.
    AddRelic(relics);
    Save();
    VORelicGetPopupInfo shown{.PanelStatus = VORelicGetPopupInfo::Merged};
    // Lists one entry per copy, so a result with Number 2 appears twice.
    for (const AddRelicData& relic : relics)
        shown.RelicList.insert(shown.RelicList.end(), size_t(relic.Number), VORelicItemInfo(relic.RelicId));
    The<engine::Forms>().Open(UIFormId::RelicGetPopupForm, shown);
    Fire(DBRelicLevelUpEvent{});
}

void RelicManager::RelicLevelUp(int relicId)
{
    const DRRelicStarLevelLib& row = GetDRRelicStarLevelLibById(relicId);
    // A Nextlevel of 0 marks the end of the chain. A required count below 1 is refused too, as the
    // merge would otherwise cost nothing.
    if (row.Nextlevel == 0 || row.RelicRisingstar < 1 || GetHaveRelicNumber(relicId) < row.RelicRisingstar) return;
    FinishMerge({Merge(row, row.RelicRisingstar, 1, "升级消耗遗物")});
}

void RelicManager::AllRelicLevelUp(int roleId)
{
    std::vector<AddRelicData> made;
    int last = 0;
    auto bag = GetRoleAllRelicInfo(roleId);
    // Handles higher relics first. If a lower one went first, its result could take over a slot
    // and then be found there by the merge of the higher relic, moving the same slot twice.
    std::stable_sort(bag.begin(), bag.end(), [](const auto& a, const auto& b) {
        return std::pair(a.RelicItem.Quality, a.RelicItem.Star) > std::pair(b.RelicItem.Quality, b.RelicItem.Star);
    });
    for (const VOBagRelicItemInfo& copy : bag) {
        const DRRelicStarLevelLib& row = *RowOf(copy.RelicItem.Id);
        // Merges in threes: 7 copies give 2 results, use up 6 and leave 1. Results are added after
        // the loop, so they are not merged further in the same run.
        const int times = GetHaveRelicNumber(row.Id) / 3;
        // The bag has an entry per copy, but a relic is merged once. The exchange stands first so
        // that `last` is updated in each round. If other relics lie between two copies, the second
        // visit finds fewer than three left and stops at `times == 0`.
        if (std::exchange(last, row.Id) == row.Id || times == 0 || row.Nextlevel == 0) continue;
        made.push_back(Merge(row, times * 3, times, "一键升级消耗遗物"));
    }
    if (!made.empty()) FinishMerge(made);
}

int RelicManager::GetHaveRelicNumber(int relicId) const
{
    const DBRelicInfo* relic = m_Saved.AllHaveRelic.Find(relicId);
    return relic ? relic->HaveNumber : 0;
}

// ---- Bonuses

void RelicManager::UpdateBonuses()
{
    // Starts from nothing instead of adjusting sums, so bonuses of relics that were taken off
    // cannot remain. References handed out earlier become invalid.
    m_Bonuses.clear();
    for (const auto& [id, relic] : m_Saved.AllHaveRelic) {
        const DRRelicStarLevelLib* row = RowOf(id);
        if (!row) continue;
        // This loop covers owned relics, worn or not; the next one covers the slots.
        RelicBonuses& bonuses = m_Bonuses[row->RelicRole];
        bonuses.Types.insert(row->RelicType);
        // One relic that can be merged is enough, and later ones do not reset the flag.
        bonuses.CanLevelUp |= relic.HaveNumber >= 3 && row->Nextlevel != 0;
    }
    for (const auto& [role, grids] : m_Saved.GridInfo) {
        RelicBonuses& bonuses = m_Bonuses[role];
        for (const DBRelicGridInfo& grid : grids) {
            const DRRelicStarLevelLib* row = grid.Status == Filled ? RowOf(grid.RelicId) : nullptr;
            if (!row) continue;
            ++bonuses.Worn;
            bonuses.CombatPower += row->Reliccombatpower;
            // A property is a pair of key and value. Equal keys from several relics are kept as
            // separate entries and not added up here.
            for (const Ints& property : row->RelicProperties)
                bonuses.Properties.emplace_back(property.at(0), property.at(1));
            // Counts how often a talent occurs among the worn relics, which decides the step it
            // reaches.
            for (const int talent : row->Relicctalent) ++bonuses.Talents[RelicTalentTypeEnum(talent)];
        }
    }
}

const RelicManager::RelicBonuses& RelicManager::BonusesOf(int roleId) const
{
    // Heroes without relics share this empty object, so callers get a valid reference without a
    // null check.
    static const RelicBonuses none;
    const auto bonuses = m_Bonuses.find(roleId);
    return bonuses == m_Bonuses.end() ? none : bonuses->second;
}

int RelicManager::GetRoleRelicNum(int roleId) const { return BonusesOf(roleId).Worn; }
float RelicManager::GetRelicCombatpowerAddition(int roleId) const
{
    // The table holds thousandths: a sum of 250 becomes 0.25.
    return float(BonusesOf(roleId).CombatPower) * 0.001f;
}
const std::vector<std::pair<int, int>>& RelicManager::GetRelicPropertyAddition(int roleId) const
{
    // The reference lasts until the next UpdateBonuses.
    return BonusesOf(roleId).Properties;
}

int RelicManager::GetRoleRelicTalentAddition(int roleId, RelicTalentTypeEnum type) const
{
    const auto& talents = BonusesOf(roleId).Talents;
    const auto worn = talents.find(type);
    int value = 0;
    if (worn == talents.end()) return value;
    for (const DRRelicTalentLib* step : GetRelicTalentLibByType(type)) {
        // Takes the value of the last step that is reached and does not add the steps up, so the
        // rows must come in rising order. With steps at 2 and 4, three worn talents give the value
        // of the first step, and one gives 0.
        if (step->Talentunlocked <= worn->second) value = step->Talentvalue;
    }
    return value;
}

bool RelicManager::RoleIsRelicWear(int roleId) const
{
    const auto* grids = GetRoleRelicGridInfo(roleId);
    const RelicBonuses& bonuses = BonusesOf(roleId);
    // Worn types are distinct, so owning more types than are worn means that another one could be
    // added. With 4 types, 3 worn and an empty slot the result is true; without an empty slot it
    // is false.
    return grids && int(bonuses.Types.size()) > bonuses.Worn &&
           std::any_of(grids->begin(), grids->end(), [](const auto& grid) { return grid.Status == Empty; });
}

bool RelicManager::CanRelicLevelUp(int roleId) const { return BonusesOf(roleId).CanLevelUp; }

bool RelicManager::ShowRelicTalentRedtag(int roleId, RelicTalentTypeEnum type) const
{
    const bool* isSeen = m_Saved.RelicTalentRed.Find(int(type));
    // A type without an entry counts as not seen. The tag needs a talent that already gives a
    // value.
    return !(isSeen && *isSeen) && GetRoleRelicTalentAddition(roleId, type) != 0;
}

// ---- Views

std::vector<VORelicRoleInfo> RelicManager::GetRelicRoleInfo() const
{
    std::vector<VORelicRoleInfo> roles;
    for (const VONewRoleInfo& role : The<NewRoleManager>().GetUnlockRoleInfoList())
        roles.emplace_back(*The<NewRoleManager>().GetDBRoleInfo(role.RoleId));
    const auto rank = [](const VORelicRoleInfo& role) {
        // Negated numbers sort downwards: highest level first, then most stars. The id settles
        // ties, so the order does not change between calls.
        return std::tuple(-role.RoleLevel, -role.RoleStar, role.RoleId);
    };
    std::sort(roles.begin(), roles.end(), [&](const auto& a, const auto& b) { return rank(a) < rank(b); });
    return roles;
}

VORelicWearInfo RelicManager::GetRelicWearInfo(int roleId) const
{
    const auto* grids = GetRoleRelicGridInfo(roleId);
    // A hero without a slot list gets an empty view.
    return grids ? VORelicWearInfo(*grids) : VORelicWearInfo();
}

std::vector<VOBagRelicItemInfo> RelicManager::GetRoleAllRelicInfo(int roleId) const
{
    std::vector<VOBagRelicItemInfo> bag;
    for (const auto& [id, relic] : m_Saved.AllHaveRelic) {
        const DRRelicStarLevelLib* row = RowOf(id);
        if (!row || row->RelicRole != roleId) continue;
        // Makes one entry per copy. Of three copies of a worn relic, the first is marked as worn
        // and the other two are not.
        for (int i = 0; i < relic.HaveNumber; ++i) bag.push_back({VORelicItemInfo(*row), relic.Wear && i == 0});
    }
    const auto rank = [](const VOBagRelicItemInfo& copy) {
        // False sorts before true, so worn relics lead, followed by quality and stars from high to
        // low.
        return std::tuple(!copy.ShowWearTip, -copy.RelicItem.Quality, -copy.RelicItem.Star);
    };
    std::stable_sort(bag.begin(), bag.end(), [&](const auto& a, const auto& b) { return rank(a) < rank(b); });
    return bag;
}

std::vector<VORelicPokedexInfo> RelicManager::GetRelicPokedexInfo() const
{
    constexpr int HighestStar = 3;
    std::vector<VORelicPokedexInfo> groups;
    const auto rows = GetAllDRRelicStarLevelLib();
    // Reads the table from its end, so the groups appear in the order in which their qualities are
    // met from there. If several rows share quality and type, the one nearest the end is shown.
    for (auto row = rows.rbegin(); row != rows.rend(); ++row) {
        const VORelicItemInfo relic(**row);
        if (relic.Star != HighestStar) continue;
        auto group = std::find_if(groups.begin(), groups.end(),
                                  [&](const auto& item) { return item.RelicQuality == relic.Quality; });
        // Insertion can move the groups in memory, so the iterator it returns replaces the old
        // one.
        if (group == groups.end()) group = groups.insert(group, {relic.Quality, {}});
        if (std::none_of(group->Relic.begin(), group->Relic.end(),
                         [&](const auto& item) { return item.RelicType == relic.RelicType; }))
            group->Relic.push_back(relic);
    }
    return groups;
}

VORelicTalentPopupInfo RelicManager::GetRelicTalentPopupInfo(int roleId, RelicTalentTypeEnum type) const
{
    const auto& talents = BonusesOf(roleId).Talents;
    const auto worn = talents.find(type);
    // Returns the steps together with the worn count and leaves it to the popup to compare them.
    return {GetRelicTalentLibByType(type), worn == talents.end() ? 0 : worn->second};
}

void RelicManager::OpenTalentPopup(int roleId, const VORelicTalentItemInfo& talent)
{
    bool* isSeen = m_Saved.RelicTalentRed.Find(int(talent.RelicTalenType));
    // Viewing a talent with at least two worn turns its red tag off. With fewer, nothing is
    // recorded, so the tag can still appear later. The exchange lets Save run on the first such
    // view and not on repeats.
    if (talent.CurrentNumber >= 2 && isSeen && !std::exchange(*isSeen, true)) Save();
    The<engine::Forms>().Open(UIFormId::RelicTalentInfoForm, RelicTalentInfoData{roleId, talent.RelicTalenType});
}

}
