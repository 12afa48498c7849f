/*
 * Measures four costs around the saved data: loading all modules, building the views of the
 * heroes, refreshing the red tags and handing over two frequent saves. Hero and PutHeroes supply
 * invented records and table rows whose ids must fit together: hero 1001 + i has the weapon (1001
 * + i) * 10, and a skill group is that number plus a last digit. The first three benchmarks fill
 * shared services before the timed loop and call EndServices after it, while SaveCounters needs
 * only a local writer.
 */
#include "game/data/rows/goods.h"
#include "game/data/rows/heroes.h"
#include "game/data/rows/system.h"
#include "game/data/rows/weapons.h"
#include "game/save/check_sum.h"
#include "game/save/records/activity_records.h"
#include "game/save/records/hero_records.h"
#include "game/save/records/mall_records.h"
#include "game/save/records/progress_records.h"
#include "game/save/red_tags.h"
#include "game/save/save_writer.h"
#include "game/save/saved_module.h"
#include "game/save/views/role_view.h"
#include "tests/engine/base/beat.h"
#include "tests/game/data/put_rows.h"

#include <benchmark/benchmark.h>

#include <chrono>
#include <filesystem>
#include <thread>
#include <unistd.h>

// Measures how fast the game handles the data of an advanced player: 13 heroes, 400 stages, 300 items.
using namespace engine;
using namespace game;

namespace {

constexpr int Heroes = 13;

DBNewRoleInfo Hero(int i)
{
    // Level 80, star 4 and skill level 8 lie inside the rows of PutHeroes, which end at level 100,
    // star 5 and skill level 10.
    DBNewRoleInfo role;
    role.roleId = 1001 + i;
    role.roleLevel = 80;
    role.roleStar = 4;
    for (int skill = 0; skill < 3; ++skill) role.roleSkillInfoList.push_back({true, skill, 8});
    role.weaponInfo = std::make_shared<DBNewWeaponInfo>(DBNewWeaponInfo{role.roleId * 10, 80, 4, 0});
    return role;
}

void PutHeroes()
{
    // Yields the ids 1001 to 3500 and 10010 to 10509. The first range covers the fragments and
    // costs below, the second the weapon ids 10010 to 10130.
    PutRows<DRItem>(3000, [](DRItem& row, int i) { row.Id = i < 2500 ? 1001 + i : 10010 + i - 2500; });
    PutRows<DRNewRoleBase>(Heroes, [](DRNewRoleBase& row, int i) {
        row.Id = 1001 + i;
        row.RoleFragment = 1001;
        row.RoleWeapon = row.Id * 10;
        row.RoleLevel = {1, 100};
        row.RoleStar = {0, 5};
        row.RoleSkillUnlock = {5, 15, 25};
        for (int skill = 2; skill < 5; ++skill) row.RoleSkill.push_back(row.Id * 10 + skill);
    });
    // A hero has 100 consecutive rows: i = 250 gives RoleId 1003 with level 51.
    PutRows<DRNewRoleLevel>(Heroes * 100, [](DRNewRoleLevel& row, int i) {
        row.Id = i + 1;
        row.RoleId = 1001 + i / 100;
        row.RoleLevel = i % 100 + 1;
        row.RoleCE = 10 * row.RoleLevel;
        row.RoleLevelCost = {{1, 1001, 100}, {1, 2001, 20}};
    });
    PutRows<DRNewRoleStar>(Heroes * 6, [](DRNewRoleStar& row, int i) {
        row.Id = i + 1;
        row.RoleId = 1001 + i / 6;
        row.RoleStar = i % 6;
        row.RoleStarFactor = 1.5f;
        row.RoleStarCostSecond = {{1, 1001, 100}};
    });
    // Four groups of ten levels per hero: i = 57 gives group 10022 with level 8. The last digits 2
    // to 4 are the hero's RoleSkill entries, and 1 is the SkillGroup of the weapon.
    PutRows<DRNewRoleSkill>(Heroes * 4 * 10, [](DRNewRoleSkill& row, int i) {
        row.Id = i + 1;
        row.SkillGroup = (1001 + i / 40) * 10 + i / 10 % 4 + 1;
        row.SkillLevel = i % 10 + 1;
        row.SkillBuffValue = {"10", "20"};
    });
    PutRows<DRNewWeaponBase>(Heroes, [](DRNewWeaponBase& row, int i) {
        row.Id = (1001 + i) * 10;
        row.WeaponLevel = {1, 100};
        row.WeaponStar = {0, 5};
        row.WeaponFragment = 1002;
        row.SkillGroup = row.Id + 1;
    });
    PutRows<DRNewWeaponLevel>(Heroes * 100, [](DRNewWeaponLevel& row, int i) {
        row.Id = i + 1;
        row.WeaponId = (1001 + i / 100) * 10;
        row.WeaponLevel = i % 100 + 1;
        row.WeaponLevelCost = {{1, 1001, 100}, {1, 3001, 20}};
    });
    PutRows<DRNewWeaponStar>(Heroes * 6, [](DRNewWeaponStar& row, int i) {
        row.Id = i + 1;
        row.WeaponId = (1001 + i / 6) * 10;
        row.WeaponStar = i % 6;
        row.SkillLevel = i % 6 + 1;
        row.WeaponAssetId = {row.WeaponId};
    });
    PutRows<DRNewWeaponFeature>(Heroes * 6, [](DRNewWeaponFeature& row, int i) {
        row.Id = i + 1;
        row.SkillGroup = (1001 + i / 6) * 10 + 1;
        row.SkillLevel = i % 6 + 1;
    });
}

void LoadAllModules(benchmark::State& state)
{
    const auto folder = std::filesystem::temp_directory_path() / ("saves-bench" + std::to_string(::getpid()));
    auto& service = The<DBService>();
    service.SetFolder(folder.string());
    ChapterSave chapters;
    for (int i = 0; i < 40; ++i) {
        // The chapter ids 1001 to 1020 occur once in each dictionary, but the stage ids use the
        // whole i: i = 21 gives the difficult chapter 1002 with the stages 21010 to 21100.
        DBChapterInfo chapter{1001 + i % 20, i % 20 + 1, {}, true};
        for (int stage = 1; stage <= 10; ++stage) chapter.DBStageInfoList.push_back({1000 * i + 10 * stage, 2});
        (i < 20 ? chapters.DBSimpleChapterInfoDict : chapters.DBDifficultChapterInfoDict)[chapter.ChapterId] =
            chapter;
    }
    ItemSave items;
    for (int i = 0; i < 300; ++i) items[1001 + i] = {1001 + i, i * 17};
    NewRoleSave roles;
    for (int i = 0; i < Heroes; ++i) roles.RoleInfoDict[1001 + i] = Hero(i);
    RelicSave relics;
    for (int i = 0; i < 60; ++i) relics.AllHaveRelic[i] = {i, 3, false};
    for (int i = 0; i < Heroes; ++i) relics.GridInfo[1001 + i] = std::vector<DBRelicGridInfo>(6);
    TaskSave tasks;
    tasks.TaskAchieveProgressList.resize(120);
    tasks.DailyTaskProgressList.resize(12);

    // One list of modules serves both saving and loading, so the timed loop loads only what was
    // saved before it. The lambda is generic because the modules have different types.
    const auto each = [&](const auto& call) {
        call("Chapter", chapters);
        call("Item", items);
        call("NewRole", roles);
        call("Relic", relics);
        call("Task", tasks);
        call("Player", PlayerSave());
        call("Vip", VipSave());
        call("Mall", MallSave());
        call("BattlePass", BattlePassSave());
        call("Signin", SigninSave());
        call("Recruit", RecruitSave());
        call("DailyMission", DailyMissionSave());
        call("MonsterManual", MonsterManualSave());
        call("NewGuide", NewGuideSave());
        call("OffLineReward", OffLineRewardSave());
        call("SurviveWay", SurviveWaySave());
        call("TrialLand", TrialLandSave());
        call("ChipSystem", ChipSystemSave());
        call("PermanentAdFreeGift", PermanentAdFreeGiftSave());
    };
    each([&](const char* module, const auto& saved) { service.Save(module, ModuleText(saved)); });
    for (auto _ : state) {
        each([&](const char* module, const auto& saved) {
            // decay_t removes const and the reference, so each load fills a new object of the
            // module's type instead of one with old entries.
            std::decay_t<decltype(saved)> loaded;
            if (!LoadModule(module, loaded)) state.SkipWithError(module);
            benchmark::DoNotOptimize(loaded);
        });
    }
    std::filesystem::remove_all(folder);
    EndServices();
}

void CreateAllHeroViews(benchmark::State& state)
{
    PutHeroes();
    for (auto _ : state) {
        // Hero(i) is built inside the loop, so the time includes the records as well as the views.
        for (int i = 0; i < Heroes; ++i) benchmark::DoNotOptimize(VONewRoleInfo(Hero(i)));
    }
    EndServices();
}

void RefreshRedDots(benchmark::State& state)
{
    PutHeroes();
    PutRows<DRRedTag>(56, [](DRRedTag& row, int i) {
        // Builds two kinds of branches below 100: 20 direct children, and 18 children that have
        // one child each. For example, i = 25 gives row 10005 with the parent 10105, and i = 43
        // gives row 10105 with the parent 100.
        row.Id = i < 20 ? 1000 + i : 10000 + (i - 20) % 18 + (i < 38 ? 0 : 100);
        row.ParentId = {i < 20 ? 100 : i < 38 ? row.Id + 100 : 100};
    });
    auto& tags = The<RedTags>();
    for (int i = 0; i < 20; ++i) tags.Check(1000 + i, [i] { return i % 7 == 0; });
    for (int kind = 0; kind < 18; ++kind) tags.CheckRole(kind, [kind](int role) { return (role + kind) % 5 == 0; });
    tags.Init();
    for (auto _ : state) {
        tags.Refresh();
        The<Events>().Deliver();
    }
    EndServices();
}

// Measures saving the tasks and the shop, which change all the time because they count the playing time. The disk
// needs 50 ms per file.
void SaveCounters(benchmark::State& state)
{
    TaskSave tasks;
    tasks.TaskAchieveProgressList.resize(120);
    tasks.DailyTaskProgressList.resize(12);
    const MallSave mall;
    // A Put that waited for this sleep would take 250 times the 0.2 ms of the budget, so the
    // benchmark shows whether the caller has to wait for the disk.
    SaveWriter writer([](const std::string&, const std::string&) {
        std::this_thread::sleep_for(std::chrono::milliseconds(50));
        return true;
    });
    for (auto _ : state) {
        // Writing the JSON and adding the check sum happen on the calling thread, so they count
        // towards the budget.
        writer.Put("Task", AddCheckSum(ModuleText(tasks), CheckSumKind::Module));
        writer.Put("Mall", AddCheckSum(ModuleText(mall), CheckSumKind::Module));
    }
}

BENCHMARK(SaveCounters)->Name("Budget/two saves that only count, at most 0.2 ms each")->Unit(benchmark::kMillisecond);
BENCHMARK(LoadAllModules)->Unit(benchmark::kMillisecond);
BENCHMARK(CreateAllHeroViews)->Unit(benchmark::kMillisecond);
BENCHMARK(RefreshRedDots)->Unit(benchmark::kMillisecond);

}
