/*
 * Decides what a draw gives, what it costs and which probabilities the player is shown. Recruit
 * and RecruitFree check their conditions, then ReceiveReward draws through DrawGuaranteed, which
 * also moves the pool's guarantee counters, and grants the result. Drawing, saving and paying
 * share one transaction; only after it do the pages open and DBRecruitEvent fires. The counters
 * and the time of the next free draw are kept in m_Saved. The displayed percentages come from the
 * same library row as the draws, so a change to its layout affects both.
 */
#include "game/meta/recruit/recruit_manager.h"

#include "engine/app/forms.h"
#include "engine/app/texts.h"
#include "game/core/adverts.h"
#include "game/core/common_utility.h"
#include "game/core/date_time.h"
#include "game/core/db_modules.h"
#include "game/core/engine_names.h"
#include "game/core/form_ids.h"
#include "game/core/red_dots.h"
#include "game/core/red_tags.h"
#include "game/data/cell_readers.h"
#include "game/data/rows/goods.h"
#include "game/data/rows/system.h"
#include "game/meta/function_unlock.h"
#include "game/meta/items/item_manager.h"
#include "game/meta/items/player_manager.h"
#include "game/meta/recruit/recruit_data.h"
#include "game/meta/recruit/recruit_events.h"

#include <algorithm>
#include <array>
#include <numeric>

namespace game {

namespace {

// Index in LibWeight of the first hero library. Lower indices are item libraries, and the three
// hero tiers follow from here in ascending order.
constexpr int FirstHeroes = LibraryRow::FirstHeroes;

int Sum(const Ints& weights) { return std::accumulate(weights.begin(), weights.end(), 0); }

bool Holds(const IntLists& library, int hero)
{
    return std::any_of(library.begin(), library.end(), [hero](const Ints& entry) { return entry.at(0) == hero; });
}

// Opens the box, then shows its heroes one by one, then all rewards together.
void ShowDrawn(CommonGetRewardFormData popup)
{
    popup.PanelStatu = CommonGetRewardFormData::OffersDouble;
    // Copies the rewards before `popup` is moved into the callback below; the other way round, the
    // box would be empty.
    OpenBoxFormData box{{}, popup.OriginUIItemInfos};
    // The callbacks own their copies of the rewards, because they run long after this function has
    // returned.
    box.CallBack = [popup = std::move(popup)] {
        RevealHeroes(popup.OriginUIItemInfos,
                     [popup] { The<engine::Forms>().Open(UIFormId::CommonGetRewardForm, popup); });
    };
    The<engine::Forms>().Open(UIFormId::OpenBoxForm, std::move(box));
}

// Reports FirstHeroes as the library whatever tier the hero comes from. That is enough for the
// code here, which only tests whether the library is at or above FirstHeroes.
RewardUtility::DrawnEntry DrawHero(const DRRecruitLib& row, const IntLists& library)
{
    return {FirstHeroes, CommonUtility::GetRandomByWeight(ReadLibrary(row, library)).Id};
}

}

// Draws everything at random first, then corrects the last entry where a rule demands it, so the
// number of rewards never changes. The rules apply to the batch as a whole, not to single draws
// within it. `progress` is changed in place, and the caller has to save it.
std::vector<RewardUtility::DrawnEntry> DrawGuaranteed(const DRRecruitLib& library, int group, int times, float factor,
                                                      DBRecruitProgress& progress)
{
    using RewardUtility::DrawnEntry;
    std::vector<DrawnEntry> drawn;
    for (int i = 0; i < times; ++i) drawn.push_back(RewardUtility::DrawEntry(library, factor));
    const auto isHero = [](const DrawnEntry& one) { return one.Library >= FirstHeroes; };
    // A batch of ten contains at least one hero. The tier is chosen by the normal weights of the
    // three hero tiers alone: weights of 60, 30 and 10 give 60%, 30% and 10%, however large the
    // item weights are.
    if (times >= 10 && std::none_of(drawn.begin(), drawn.end(), isHero)) {
        const IntLists* const tiers[] = {&library.Role1Lib, &library.Role2Lib2, &library.Role3Lib};
        const Ints weights(library.LibWeight.begin() + FirstHeroes, library.LibWeight.begin() + FirstHeroes + 3);
        drawn.back() = DrawHero(library, *tiers[CommonUtility::GetRandomIndexByWeight(weights)]);
    }

    bool isBig = false, isBest = false;
    for (const DrawnEntry& one : drawn) {
        if (!isHero(one) || isBig) continue;
        // A featured hero counts as big and not as best, even if it is also in the highest tier.
        // In the permanent pool no random hero counts as big.
        isBig = group != RecruitManager::PermanentGroup && Holds(library.BigGuarantLib, one.Id);
        isBest |= !isBig && Holds(library.Role3Lib, one.Id);
    }

    const DRGameBasic& rules = GetDRGameBasic();
    // The guarantee applies if the limit is reached anywhere in the batch. With a limit of 80 and
    // MaxMum at 75, ten draws give 85, so it is due; a single draw gives 76, so it isn't. When
    // both guarantees are due, the big one takes precedence.
    const bool isBigDue = progress.MaxMum + times >= rules.RecruitBigGuarant;
    const bool isSmallDue = !isBigDue && !isBest && progress.MiniMum + times >= rules.RecruitSmallGuarant;
    // The last entry may be the hero added by the rule for ten draws. Another hero replaces it, so
    // that rule still holds.
    if (isBigDue && !isBig) drawn.back() = DrawHero(library, library.BigGuarantLib);
    // Replaces the last drawn reward by the guaranteed hero of the highest tier, but keeps a featured hero.
    if (isSmallDue && !(isHero(drawn.back()) && Holds(library.BigGuarantLib, drawn.back().Id)))
        drawn.back() = DrawHero(library, library.Role3Lib);

    // A featured hero restarts both counters, and draws beyond the limit are not carried over: 75
    // + 10 becomes 0, not 5.
    if (isBigDue || isBig) {
        progress.MiniMum = progress.MaxMum = 0;
    } else {
        progress.MaxMum += times;
        // A hero of the highest tier restarts only the small counter. From MiniMum 5 and MaxMum
        // 25, a single draw of such a hero leads to 0 and 26; without one, to 6 and 26.
        progress.MiniMum = isBest || isSmallDue ? 0 : progress.MiniMum + times;
    }
    return drawn;
}

// ---- Pools

RecruitManager::RecruitManager() : SavedFeature(Constant::DBModule::Recruit) {}

void RecruitManager::CreateData()
{
    m_Saved.IsFarstRecruit = true;
    // The current time makes the first free draw due at once.
    m_Saved.RefreshFreeTime = The<engine::Calendar>().Now();
}

void RecruitManager::OnLoaded()
{
    // A free draw sets this time to one waiting period ahead of the clock, so that period is
    // passed as the reference for correcting it.
    CorrectSavedTime(m_Saved.RefreshFreeTime, engine::TimeSpan::Seconds(GetDRGameBasic().RecruitFreeCd));
}

void RecruitManager::Subscribe()
{
    The<RedTags>().Check(RedDots::FreeNoticeReady,
                         [this] { return IsUnlocked(Function::Relic) && IsFreeDue() && HasAdvert(); });
}

bool RecruitManager::IsFreeDue() const { return The<engine::Calendar>().Now() >= m_Saved.RefreshFreeTime; }

std::vector<int> RecruitManager::GetAllRecruitCardGroup() const
{
    std::vector<int> groups;
    for (const DRRecruitCard* card : GetAllDRRecruitCard()) {
        // A group can have several rows, one for each recruiting level, but is listed once, in
        // table order.
        if (!Contains(groups, card->RecruitGroup)) groups.push_back(card->RecruitGroup);
    }
    return groups;
}

const DRRecruitCard& RecruitManager::GetDRRecruitCard(int group) const
{
    const auto levels = The<PlayerManager>().GetPlayerInfo().RecruitLevelDict;
    const int* level = levels.Find(group);
    // A group without an entry in the player's levels is treated as level 0.
    return game::GetDRRecruitCard(group, level ? *level : 0);
}

const DRRecruitLib& RecruitManager::LibOf(int group) const
{
    // The library depends on the card row and so on the recruiting level: the same pool can have
    // other contents after a level change.
    return GetDRRecruitLib(GetDRRecruitCard(group).RecruitLib);
}

bool RecruitManager::IsRecruitCardOpen(int group) const
{
    const DRRecruitCard& card = GetDRRecruitCard(group);
    const DateTime now = The<engine::Calendar>().Now();
    // Both limits are exclusive: at the exact start or end time the pool is closed.
    return card.RecruitStart < now && now < card.RecruitEnd;
}

std::vector<VORecruitCardInfo> RecruitManager::GetRecruitCardList() const
{
    std::vector<VORecruitCardInfo> cards;
    // Only groups with an entry in the player's levels are listed, although GetDRRecruitCard would
    // accept others.
    for (const auto& [group, level] : The<PlayerManager>().GetPlayerInfo().RecruitLevelDict) {
        if (IsRecruitCardOpen(group)) cards.emplace_back(GetDRRecruitCard(group).Id);
    }
    return cards;
}

// ---- Drawing

int RecruitManager::GetNeedAdditionRecruitTicket(int group, int times) const
{
    // Ten draws with 7 tickets lack 3. One draw with 7 tickets gives -6, which becomes 0, so a
    // surplus never turns into a negative price.
    return std::max(times - The<ItemManager>().GetItemNum(GetDRRecruitCard(group).RecruitCost), 0);
}

int RecruitManager::GetRecruitNeedAdditionDiamond(int group, int times) const
{
    return GetItemTransformDiamond(GetDRRecruitCard(group).RecruitCost, GetNeedAdditionRecruitTicket(group, times));
}

// Checks the pool first, then tickets, then diamonds, and returns the first obstacle. `message`
// stays empty for PoolClosed and TicketsMissing. With enough tickets, isUseDiamond makes no
// difference.
int RecruitManager::CheckRecruitCondition(int group, int times, bool isUseDiamond, std::string& message) const
{
    message = "";
    if (!IsRecruitCardOpen(group)) return PoolClosed;
    const bool isEnough = IsRecruitTicketEnough(group, times);
    if (!isEnough && !isUseDiamond) return TicketsMissing;
    if (isEnough ||
        The<ItemManager>().IsEnoughItem(ItemIdEnum::Diamond, GetRecruitNeedAdditionDiamond(group, times))) {
        message = "当前招募条件满足，可招募！";
        return CanRecruit;
    }
    message = engine::Text("text_role_1_prompt_lackitem", engine::Text("text_bag_btn_item"));
    return DiamondsMissing;
}

void RecruitManager::Recruit(int group, int times, bool isUseDiamond)
{
    std::string message;
    if (CheckRecruitCondition(group, times, isUseDiamond, message) != CanRecruit)
        return Fire(DBRecruitEvent{{DBResponseResultEnum::FAILURE, message}, group, times, {}});
    // Ticket and diamond amounts are fixed before the draw, because granted rewards can change the
    // item counts they are based on. Ten draws with 7 tickets cost those 7 and the diamonds for 3
    // more.
    const int missing = GetNeedAdditionRecruitTicket(group, times);
    const std::vector<Reward> price{
        {ItemReward, GetDRRecruitCard(group).RecruitCost, times - missing},
        {ItemReward, int(ItemIdEnum::Diamond), GetRecruitNeedAdditionDiamond(group, times)}};
    CommonGetRewardFormData reward;
    {
        // Lives until the closing brace, so the rewards, the counters and the payment belong to
        // one transaction. The pages open after it has ended.
        const DBService::Transaction draw;
        reward = ReceiveReward(group, times);
        Save();
        The<ItemManager>().Pay(price, "招募消耗");
    }
    // Gets a copy, since the event below takes over `reward`.
    ShowDrawn(reward);
    Fire(DBRecruitEvent{{DBResponseResultEnum::SUCCESS, "招募成功！"}, group, times, std::move(reward)});
}

// Costs no tickets, but counts towards the guarantees like any other draw, as it also goes through
// ReceiveReward.
void RecruitManager::RecruitFree(int group)
{
    // Checked again, because time has passed since the click and the caller may have shown an
    // advert in between.
    if (!IsFreeDue()) return Fire(DBRecruitEvent{{DBResponseResultEnum::FAILURE}, group, 1, {}});
    CommonGetRewardFormData reward;
    {
        const DBService::Transaction draw;
        reward = ReceiveReward(group, 1);
        // The wait starts at this draw, not at the time it became due, so unused free draws don't
        // pile up.
        m_Saved.RefreshFreeTime =
            The<engine::Calendar>().Now() + engine::TimeSpan::Seconds(GetDRGameBasic().RecruitFreeCd);
        Save();
    }
    ShowDrawn(reward);
    Fire(DBRecruitEvent{{}, group, 1, std::move(reward)});
}

// Returns the drawn rewards, heroes first. If a new hero is drawn twice, only the first one is marked as new.
CommonGetRewardFormData RecruitManager::ReceiveReward(int group, int times)
{
    auto& progressList = m_Saved.RecruitProgressList;
    auto progress = std::find_if(progressList.begin(), progressList.end(),
                                 [group](const auto& item) { return item.recruitCardGroup == group; });
    // The first draw from a pool creates its record. The iterator is taken from insert, because
    // growing the list can invalidate older ones.
    if (progress == progressList.end()) progress = progressList.insert(progressList.end(), DBRecruitProgress{group});
    const auto drawn = DrawGuaranteed(LibOf(group), group, times, GetDRRecruitCard(group).RecruitFactor, *progress);
    std::vector<VOUIItemInfo> rewards;
    // Two passes put the heroes first and keep the drawn order within each part.
    for (const bool areHeroes : {true, false}) {
        for (const RewardUtility::DrawnEntry& one : drawn) {
            if ((one.Library >= FirstHeroes) != areHeroes) continue;
            VOUIItemInfo view = RewardUtility::ToUIItemInfo(one);
            // All views are made before anything is granted, so a hero drawn twice could be marked
            // as new twice. Comparing ids is enough here, since `rewards` holds nothing but heroes
            // during the first pass.
            const bool isAgain = areHeroes && std::any_of(rewards.begin(), rewards.end(),
                                                          [&](const auto& other) { return other.ID == view.ID; });
            if (isAgain) view.IsNew = false;
            rewards.push_back(std::move(view));
        }
    }
    return RewardUtility::Grant(std::move(rewards), "招募获得");
}

// ---- Probabilities

DBRecruitProgress RecruitManager::GetProgress(int group) const
{
    for (const DBRecruitProgress& one : m_Saved.RecruitProgressList) {
        if (one.recruitCardGroup == group) return one;
    }
    // No draw from this pool yet. The fresh record is only returned, not stored; ReceiveReward
    // adds one when needed.
    return {group};
}

int RecruitManager::GetSmallGuarantRestTimes(int group) const
{
    // With a limit of 10 and MiniMum at 3, 7 are left. A result of 1 means that the next single
    // draw reaches the limit, matching the test in DrawGuaranteed.
    return GetDRGameBasic().RecruitSmallGuarant - GetProgress(group).MiniMum;
}
int RecruitManager::GetBigGuarantRestTimes(int group) const
{
    return GetDRGameBasic().RecruitBigGuarant - GetProgress(group).MaxMum;
}

std::vector<VONewRoleInfo> RecruitManager::GetProbabilityUpRoleInfoList(int group) const
{
    std::vector<VONewRoleInfo> heroes;
    for (const int hero : LibOf(group).ProbabilityUp) heroes.emplace_back(hero);
    return heroes;
}

static std::array<const IntLists*, 3> TiersOf(const DRRecruitLib& library)
{
    // The position is the number of stars minus one, and also the offset from FirstHeroes in
    // LibWeight. Both uses depend on this order.
    return {&library.Role1Lib, &library.Role2Lib2, &library.Role3Lib};
}

// Multiplies the tier's probability by the featured heroes' share of the tier's weight. If a tier
// has 2% and its heroes weigh 10, 10 and 20, one featured hero of weight 10 gets 2 * 10 / 40 =
// 0.5%. `star` must be 1 to 3, otherwise at() throws. A tier without weight gives 0 instead of a
// division by zero.
float RecruitManager::GetProbabilityUpPercent(int group, int star) const
{
    const DRRecruitLib& library = LibOf(group);
    float all = 0, some = 0;
    for (const Ints& hero : *TiersOf(library).at(size_t(star - 1))) {
        const auto& up = library.ProbabilityUp;
        all += float(hero.at(1));
        if (Contains(up, hero.at(0))) some += float(hero.at(1));
    }
    return all > 0 ? GetRecruitRuleRoleInfoList(group).at(size_t(star - 1)).Percent * some / all : 0;
}

// Gives the plain share of each library's weight: 10 of 1000 is 1%. The guarantees are not
// included.
std::vector<VORecruitRuleRoleInfo> RecruitManager::GetRecruitRuleRoleInfoList(int group) const
{
    const DRRecruitLib& library = LibOf(group);
    const auto tiers = TiersOf(library);
    const auto total = float(Sum(library.LibWeight));
    std::vector<VORecruitRuleRoleInfo> lines(5);
    for (size_t tier = 0; tier < lines.size(); ++tier) {
        lines[tier].Star = int(tier) + 1;
        // Only three tiers have a library; the fourth and fifth keep their star number and an
        // empty hero list.
        if (tier >= std::size(tiers)) continue;
        lines[tier].Percent = float(library.LibWeight.at(FirstHeroes + tier)) / total * 100;
        for (const Ints& hero : *tiers[tier]) lines[tier].RoleInfoList.emplace_back(hero.at(0));
    }
    return lines;
}

std::vector<VORecruitRuleItemInfo> RecruitManager::GetRecruitRuleItemInfoList(int group) const
{
    const DRRecruitLib& library = LibOf(group);
    const auto total = float(Sum(library.LibWeight));
    const auto percent = [&](size_t index) { return float(library.LibWeight.at(index)) / total * 100; };
    // Returns the share of the matching entries by weight, 0–1.
    const auto share = [](const IntLists& entries, auto isIt) {
        // In item libraries the weight is the fourth number of an entry; in hero libraries it is
        // the second.
        float all = 0, some = 0;
        for (const Ints& entry : entries) {
            all += float(entry.at(3));
            some += isIt(entry.at(0)) ? float(entry.at(3)) : 0;
        }
        return all > 0 ? some / all : 0;
    };
    // Ids from WEAPON_EXP on are items for weapons.
    const auto isHeros = [](int item) { return item < int(ItemIdEnum::WEAPON_EXP); };
    // One library holds the experience items for both heroes and weapons, so its probability is
    // split by weight. If it has 6% and heroes' items make up 0.75 of the weight, the lines show
    // 4.5% and 1.5%.
    const float ofHeroes = share(library.ExpItemLib, isHeros);
    using enum ItemTypeEnum;
    // The order is fixed: RecruitProbabilityDetailsForm picks each title by position. For the last
    // line, only the share of Bill within its library counts.
    return {{ROLE_FRAG, percent(3)},
            {WEAPON_FRAG, percent(4)},
            {ROLE_BREACH, percent(2)},
            {ROLE_EXP, percent(1) * ofHeroes},
            {WEAPON_EXP, percent(1) * (1 - ofHeroes)},
            {ItemTypeEnum::Bill,
             percent(0) * share(library.NormalLib, [](int item) { return item == int(ItemIdEnum::Bill); })}};
}

}
