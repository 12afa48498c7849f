/*
 * Checks that a player loses nothing when the game is killed in the middle of a purchase or
 * reward. The file operations of the game go through counting replacements of fsync and rename; a
 * first, undisturbed deal gives their number, and the deal is then repeated from the same saves
 * and killed at one operation after another. After each kill the game starts again, and State
 * compares what is left of the price or reward, and what the player owns, with the values before
 * and after the whole deal. Deals spreads the table of deals over eight runs, each with its own
 * rich player.
 */
#include "faults/deals.h"

#include "engine/base/calendar.h"
#include "faults/prepared_game.h"
#include "game/battle/control/battle_manager.h"
#include "game/battle/control/battle_mode_base.h"
#include "game/core/adverts.h"
#include "game/core/enums/states.h"
#include "game/core/setting_manager.h"
#include "game/data/rows/heroes.h"
#include "game/data/tables.h"
#include "game/lobby/chapter_manager.h"
#include "game/meta/activities/daily_mission_manager.h"
#include "game/meta/activities/off_line_reward_manager.h"
#include "game/meta/activities/signin_manager.h"
#include "game/meta/activities/task_manager.h"
#include "game/meta/heroes/chip_system_manager.h"
#include "game/meta/heroes/new_role_manager.h"
#include "game/meta/items/item_manager.h"
#include "game/meta/items/player_manager.h"
#include "game/meta/items/reward_utility.h"
#include "game/meta/mall/battle_pass_manager.h"
#include "game/meta/mall/mall_manager.h"
#include "game/meta/mall/vip_manager.h"
#include "game/meta/recruit/recruit_manager.h"
#include "game/meta/relics/relic_manager.h"
#include "game/save/records/activity_records.h"
#include "game/save/views/role_view.h"
#include "game/sdk/sdk_component.h"
#include "players/runs.h"

#include <csignal>
#include <cstdio>
#include <fcntl.h>
#include <filesystem>
#include <sys/syscall.h>
#include <unistd.h>

using namespace game;
using engine::The;
namespace fs = std::filesystem;

// fsync and rename below replace the system's functions, so that each file operation of the game is counted.
static int Operations = 0, Fatal = 0; // Fatal: kills the process before the file operation with this number; 0: never
static void CountOperation()
{
    // Counts before the operation takes place: with Fatal at 3, two operations are done and the
    // third is not. SIGKILL cannot be handled, so no destructor or exit handler can still write
    // something. The count is at least 1 here, which is why 0 matches no operation.
    if (++Operations == Fatal) ::kill(::getpid(), SIGKILL);
}
extern "C" int fsync(int file)
{
    CountOperation();
    // Goes to the kernel directly, because a call of fsync would come back to this function.
    return int(::syscall(SYS_fsync, file));
}
extern "C" int rename(const char* from, const char* to) noexcept
{
    CountOperation();
    // With AT_FDCWD on both sides renameat treats paths as rename does, but does not lead back
    // here.
    return ::renameat(AT_FDCWD, from, AT_FDCWD, to);
}

namespace {

constexpr int Daric = HeroId::Daric, Radio = 21651; // Radio: id of a relic
constexpr int DiamondPack = 1001;                   // id of a diamond pack in the store
constexpr int Bills = int(ItemIdEnum::Bill), Diamonds = int(ItemIdEnum::Diamond),
              RecruitTickets = int(ItemIdEnum::RECRUIT_NORMAL_TICKET), StarDust = int(ItemIdEnum::STAR_DUST),
              HeroExperience = int(ItemIdEnum::ROLE_EXP), WeaponExperience = int(ItemIdEnum::WEAPON_EXP), Key = 6001,
              SkillImprovements = int(ItemIdEnum::ROLE_SKILL_ENHABCEMENT);
using Items = std::vector<int>;

int ItemCount(const Items& items)
{
    int sum = 0;
    for (const int item : items) sum += The<ItemManager>().GetItemNum(item);
    return sum;
}

// Returns the value of everything that the player owns, except these items, as one number that rises with each gain.
int OwnedValue(const Items& except)
{
    // The weights let a gain outweigh small changes: a new level of the player counts 1000, so
    // experience that starts again at 0 does not make the sum fall as long as a level takes less
    // than that.
    int sum = 1000 * The<PlayerManager>().GetPlayerLevel() + The<PlayerManager>().GetPlayerInfo().PlayerExp;
    for (const VOItemInfo& item : The<ItemManager>().GetAllItemInfo()) sum += item.Num;
    // The price is left out, since otherwise paying 100 bills for a level worth 100 would look
    // like no gain.
    sum -= ItemCount(except);
    for (const VONewRoleInfo& hero : The<NewRoleManager>().GetUnlockRoleInfoList()) {
        const DBNewRoleInfo& saved = *The<NewRoleManager>().GetDBRoleInfo(hero.RoleId);
        sum += 1000 + 100 * (saved.roleLevel + saved.weaponInfo->weaponLevel);
        for (const DBNewSkillInfo& skill : saved.roleSkillInfoList) sum += 100 * skill.skillLevel;
        for (const auto& relic : The<RelicManager>().GetRoleAllRelicInfo(hero.RoleId)) {
            int size = 1;
            // 3 relics merge into one with one more star, which must be worth more than all 3.
            for (int star = 0; star < relic.RelicItem.Star; ++star) size *= 4;
            sum += 10 * size;
        }
        // Each slot that is no longer locked adds 1, enough to show that one was bought.
        for (const auto& pocket : *The<RelicManager>().GetRoleRelicGridInfo(hero.RoleId))
            sum += pocket.Status != pocket.Locked;
        for (const int skill : GetDRRoleBaseNew(hero.RoleId).RoleSkill)
            sum += int(The<ChipSystemManager>().GetUnlockChips(skill).size());
    }
    return sum;
}

// A deal has something that falls and something that rises. What falls is the number of price
// items or, if UnclaimedRewards is set, its result, which then takes precedence over Price. The
// functions are plain pointers, so the lambdas in the table cannot capture anything.
struct Deal {
    const char* Name;
    void (*Do)(Player& player);
    Items Price = {};                    // items that the deal costs
    int (*UnclaimedRewards)() = nullptr; // for rewards: returns a number that falls when the reward is claimed
};

// A simulated store that is paid at once. It stores the payment, and later the delivery, in its own file.
struct Store : SdkChannel {
    // The order lies in the data folder of the game, so it outlives a kill and the next start can
    // read it. No file reads as an empty order, which means that nothing was paid yet.
    static std::string File() { return engine::TheApp().Options().DataFolder + "/order"; }
    static std::string Order() { return engine::ReadFile(File()).value_or(""); }
    SdkValue Call(const std::string& method, const std::vector<SdkValue>& arguments) override
    {
        // The order changes from paid to delivered only at this message. A kill before it leaves
        // the order paid, and it is then offered again through checkOrder.
        if (method == "sendIapReward" && Read<std::string>(arguments[0]).starts_with("after"))
            engine::WriteFile(File(), "delivered");
        if (method == "checkOrder" && Order() == "paid") Listener(SdkFlag::MissedOrder, 1, OrderText());
        if (method == "getCloudConfig") return std::string("true");
        return {};
    }
    static std::string OrderText()
    {
        return engine::WriteJson(
            TalvoraOrderInfo{"", "1", SDKComponent::m_ProductId + std::to_string(DiamondPack), ""});
    }
    static Store& Open()
    {
        auto made = std::make_unique<Store>();
        // Taken before the pointer is moved away. The component owns the store from then on, so
        // the reference must not be used longer than the component keeps it.
        Store& store = *made;
        The<SDKComponent>().InitSDK({}, std::move(made));
        // Announces the diamond pack as a product. The list is JSON inside a JSON field, hence the
        // two calls of WriteJson.
        store.Listener(SdkFlag::Products, 1,
                       engine::WriteJson(ProductsAnswer{engine::WriteJson(std::vector<TalvoraPaymentInfo>{
                           {.item = SDKComponent::m_ProductId + std::to_string(DiamondPack), .price = "600"}})}));
        return store;
    }
};

int ClaimableTasks(const std::vector<VOTaskProgressInfo>& tasks)
{
    return int(std::count_if(tasks.begin(), tasks.end(),
                             [](const auto& task) { return task.TaskState == RewardState::Ready; }));
}

const Deal AllDeals[] = {
    {"a level", [](Player&) { The<NewRoleManager>().RoleLevelUpOnce(Daric); }, {Bills, HeroExperience}},
    {"a weapon's level", [](Player&) { The<NewRoleManager>().WeaponLevelUp(Daric); }, {Bills, WeaponExperience}},
    {"a recruit", [](Player&) { The<RecruitManager>().Recruit(1, 1, false); }, {RecruitTickets}},
    {"ten recruits for diamonds",
     [](Player&) { The<RecruitManager>().Recruit(1, 10, true); },
     {Diamonds, RecruitTickets}},
    {"a trunk", [](Player&) { The<RelicManager>().OpenRelicBox(Key, 1); }, {Key}},
    {"a merged relic", [](Player&) { The<RelicManager>().RelicLevelUp(Radio); }, {1}},
    {"a relic slot",
     [](Player&) {
         for (const auto& pocket : *The<RelicManager>().GetRoleRelicGridInfo(Daric)) {
             // Stops after the first locked slot, so that the deal is a single purchase.
             if (pocket.Status == pocket.Locked) return The<RelicManager>().UnlockGridByDiamond(Daric, pocket.Id);
         }
     },
     {Diamonds}},
    {"something from the shop",
     [](Player&) {
         auto& shop = The<MallManager>().ExchangeModule;
         shop.Buy(shop.GetRoleShopRoleVOData().at(0).GiftList.at(0));
     },
     {Bills, Diamonds, StarDust}},
    {"a chest",
     [](Player&) {
         auto& chests = The<MallManager>().Chests;
         chests.BuyBox1(chests.GetVOInfo().at(1));
     },
     {Diamonds}},
    {"a patrol for diamonds", [](Player&) { The<OffLineRewardManager>().FastHangup(); }, {Diamonds}},
    {"the reward for an advert ticket",
     [](Player&) {
         The<SettingManager>().SetAdsTicketSetting(true);
         WatchAdvert(
             "a bill", [] { return true; },
             [](Outcome outcome) {
                 // The bills come only with a completed advert, so a ticket that was spent without
                 // them shows up as a loss.
                 if (outcome == Outcome::Done) The<ItemManager>().AddItem(ItemIdEnum::Bill, 100, "");
             });
     },
     {int(ItemIdEnum::ADS_TICKET)}},
    {"the day's gift",
     [](Player&) { The<SigninManager>().ReceiveSigninReward(The<SigninManager>().GetCurrentSigninDays() + 1); },
     {},
     [] { return int(!The<SigninManager>().GetIsTodaySigned()); }},
    {"a task's reward",
     [](Player&) {
         for (const auto& task : The<TaskManager>().GetTaskProgressInfoList(TaskManager::Daily)) {
             // Claims one task only; the number of ready tasks then falls by one, even if others
             // are waiting.
             if (task.TaskState == RewardState::Ready)
                 return The<TaskManager>().ReceiveTaskReward(TaskManager::Daily, task.TaskId);
         }
     },
     {},
     [] { return ClaimableTasks(The<TaskManager>().GetTaskProgressInfoList(TaskManager::Daily)); }},
    {"a box of the tasks",
     [](Player&) { The<TaskManager>().ReceiveTaskActivityReward(TaskManager::Daily, 1); },
     {},
     [] {
         return int(The<TaskManager>().GetTaskActivityProcessInfoList(TaskManager::Daily).at(1).State ==
                    RewardState::Ready);
     }},
    {"a level's reward",
     [](Player&) { The<PlayerManager>().ReceivePlayerLevelReward(14); },
     {},
     [] { return int(The<PlayerManager>().GetDBPlayerLvRewardInfo(14)->state == RewardState::Ready); }},
    {"a step of a pass",
     [](Player&) { The<BattlePassManager>().CollectReward(101); },
     {},
     [] {
         return int(The<BattlePassManager>().GetVOBattlePassInfo(PassType::Star)->Reward.at(0).Statu ==
                    VOBattlePassRewardInfo::Open);
     }},
    {"a pass's free gift",
     [](Player&) { The<BattlePassManager>().CollectFreeGift(PassType::Star); },
     {},
     [] { return int(The<BattlePassManager>().HasFreeGift(PassType::Star)); }},
    {"the offline reward",
     [](Player&) { The<OffLineRewardManager>().Receive(); },
     {},
     [] { return int(The<OffLineRewardManager>().GetOffLineTime().TotalMinutes() > 5); }},
    {"a free recruit",
     [](Player&) { The<RecruitManager>().RecruitFree(1); },
     {},
     [] { return int(The<engine::Calendar>().IsDue(The<RecruitManager>().RefreshFreeTime())); }},
    {"gems for money",
     [](Player& player) {
         Store& store = Store::Open();
         // The payment is on disk before the purchase begins. A kill at a later point therefore
         // finds a paid order, which the next start has to deliver.
         engine::WriteFile(Store::File(), "paid");
         auto& diamonds = The<MallManager>().DiamondMall;
         diamonds.BuyCommodity(diamonds.GetVOCommodityInfo(DiamondPack), {"商城", "宝石", "宝石"});
         // Answers the purchase as the store would, with the same order text that a missed order
         // carries.
         store.Listener(SdkFlag::Payment, 1, Store::OrderText());
         player.Run(0.1f);
     },
     {},
     [] { return int(Store::Order().empty()); }}, // 1 before the payment, 0 after it
    {"a stage",
     [](Player& player) {
         player.ToStage(The<ChapterManager>().GetUnlockedHighestStageId(StageDifficulty::Normal));
         The<BattleManager>().BattleFinish(BattleFinishResultEnum::MISSION_SUCESS);
         // Waits for the result screen and half a second more, so that file operations made after
         // the victory are counted too.
         player.WaitForForm(UIFormId::FinishForm);
         player.Run(0.5f);
     },
     {Bills}, // not compared: enemies that die after the victory can drop more bills
     // Negative, because this number must fall when the player gains something: here, the next stage.
     [] { return -The<ChapterManager>().GetUnlockedHighestStageId(StageDifficulty::Normal); }},
};

// Remaining is what the deal uses up, Value what it adds to. Both travel as text between
// processes, for example as "5000 21300"; the space separates them, so a negative number is read
// correctly too.
struct State {
    int Remaining = 0, Value = 0;
    std::string Text() const { return engine::Format("{0} {1}", Remaining, Value); }
    static State Read(std::string_view text)
    {
        const auto words = engine::Split(text, ' ');
        return {engine::ToInt(words.at(0)), engine::ToInt(words.at(1))};
    }
    static State Now(const Deal& deal)
    {
        const int relics = The<RelicManager>().GetHaveRelicNumber(Radio);
        return {deal.UnclaimedRewards    ? deal.UnclaimedRewards()
                : deal.Price == Items{1} ? relics
                                         : ItemCount(deal.Price),
                OwnedValue(deal.Price)};
    }
};

// Makes saves in which each deal can be paid. The result replaces the contents of the folder
// `rich`, from which the attempts start.
void Prepare(const PreparedGame& preparedGame, const std::string& rich)
{
    WriteAdvancedSaves(preparedGame, rich);
    preparedGame.SetSaves(rich);
    const auto made = preparedGame.Start([](Player& player) {
        for (const int item : {Bills, Diamonds, RecruitTickets, StarDust, HeroExperience, WeaponExperience, Key,
                               SkillImprovements, int(ItemIdEnum::ADS_TICKET)})
            The<ItemManager>().AddItem(item, 5000, "");
        The<RelicManager>().AddRelic({{Radio, 9}});
        The<RelicManager>().Save();
        RecruitSave notices;
        // The current state is read first and written back with one changed field, so the rest of
        // the recruit data stays as it was. With the time set to now, the free recruit is due.
        ReadModule(The<RecruitManager>().ModuleText(), notices);
        notices.RefreshFreeTime = The<engine::Calendar>().Now();
        The<RecruitManager>().LoadText(ModuleText(notices));
        player.Run(0.1f);
        return "";
    });
    if (!made) engine::Fail("the player cannot be made rich");
    // Removed first, because a copy alone would leave old files that the new saves no longer have.
    fs::remove_all(rich);
    fs::copy(preparedGame.Folder(), rich, fs::copy_options::recursive);
}

// Makes the deal again and again, and kills the game before another file operation each time. Sends true for each
// kill after which the player had lost nothing.
void Kill(const Deal& deal, const PreparedGame& preparedGame, const std::string& rich,
          const std::function<void(const bool&)>& send)
{
    const auto inspect = [&deal](Player& player) {
        // A paid order without delivery is settled before anything is counted. Otherwise a
        // purchase that the game can still complete would be taken for a loss.
        if (Store::Order() == "paid") {
            Store::Open();
            The<SDKComponent>().CheckRecover();
            player.Run(0.1f);
        }
        return State::Now(deal).Text();
    };
    // Makes the deal and returns the number of file operations. Empty: the game was killed at the operation `fatal`.
    const auto make = [&](int fatal) {
        preparedGame.SetSaves(rich);
        return preparedGame.Start([&deal, fatal](Player& player) {
            // Set to 0 here, after the start, so that only the operations of the deal and the
            // tenth of a second after it are numbered. Fatal goes back to 0 before the game ends,
            // so its shutdown is not hit.
            Operations = 0;
            Fatal = fatal;
            deal.Do(player);
            player.Run(0.1f);
            Fatal = 0;
            return std::to_string(Operations);
        });
    };
    preparedGame.SetSaves(rich);
    const State before = State::Read(preparedGame.Start(inspect).value());
    // The saves are not reset between this undisturbed deal and the next inspection, which has to
    // see its result.
    const int operations = engine::ToInt(make(0).value());
    const State after = State::Read(preparedGame.Start(inspect).value());
    // Without a visible price and gain the comparisons below would prove nothing, so such a deal
    // counts as a failure and is not killed.
    if (after.Remaining >= before.Remaining || after.Value <= before.Value) {
        std::fprintf(stderr, "%s: the deal changed nothing: %s before, %s after\n", deal.Name, before.Text().c_str(),
                     after.Text().c_str());
        return send(false);
    }
    // Each operation of the undisturbed deal gets its turn: if there were 12, the deal is made 12
    // times more, from the same saves.
    for (int fatal = 1; fatal <= operations; ++fatal) {
        // The result is not used: the next start judges the saves, whether or not the kill took
        // place.
        make(fatal);
        const auto seen = preparedGame.Start(inspect);
        const State now = seen ? State::Read(*seen) : State();
        // Either the price is still there or the gain has arrived. If a deal turns 5000 bills and
        // a value of 20000 into 4900 and 20100, then 5000 with 20000 is fine and 4900 with 20100
        // too, but 4900 with 20000 is a loss. To have both the price and the gain is accepted.
        const bool hasSucceeded = seen && (now.Remaining >= before.Remaining || now.Value >= after.Value);
        if (!hasSucceeded)
            std::fprintf(stderr, "%s, killed before operation %d of %d: %s; before the deal %s, after it %s\n",
                         deal.Name, fatal, operations, seen ? now.Text().c_str() : "no start", before.Text().c_str(),
                         after.Text().c_str());
        send(hasSucceeded);
    }
}

}

bool Deals()
{
    constexpr int Count = int(std::size(AllDeals)), Runs = 8;
    std::vector<bool> kills; // false: the player lost something
    const bool hasSucceeded = PlayRuns<bool>(Runs, kills, [](int run, const auto& send) {
        const PreparedGame preparedGame;
        const engine::TemporaryFolder rich;
        Prepare(preparedGame, rich.Path);
        // The rich saves are made once per run and used for its deals in turn: run 2 takes the
        // deals with index 2, 10 and 18.
        for (int i = run; i < Count; i += Runs) Kill(AllDeals[i], preparedGame, rich.Path, send);
    });
    const auto losses = std::count(kills.begin(), kills.end(), false);
    std::printf("%d deals, killed %zu times: %d lost something\n", Count, kills.size(), int(losses));
    // At least one kill is required, so an empty list does not pass as a success.
    return hasSucceeded && losses == 0 && !kills.empty();
}
