/*
 * Measures how long frequent lobby work takes for a player with much progress: red dots, hero and
 * task pages, upgrades, recruiting and talent sums. Each benchmark builds its own Veteran before
 * the timed loop, so that setup is not counted, and then repeats one action. Benchmarks that open
 * pages or upgrade a hero also run one frame per iteration, so their results contain a whole lobby
 * frame. What an iteration changes in the player's data stays changed for the next one unless the
 * loop resets it.
 */
#include "engine/app/forms.h"
#include "game/core/form_ids.h"
#include "game/core/red_tags.h"
#include "game/data/rows/goods.h"
#include "game/dev/player.h"
#include "game/lobby/chapter_manager.h"
#include "game/meta/activities/player_actions.h"
#include "game/meta/activities/role_talent_manager.h"
#include "game/meta/activities/task_manager.h"
#include "game/meta/heroes/cultivate_data.h"
#include "game/meta/heroes/new_role_manager.h"
#include "game/meta/items/item_manager.h"
#include "game/meta/recruit/recruit_manager.h"
#include "game/meta/relics/relic_manager.h"
#include "game/run/procedures.h"

#include <benchmark/benchmark.h>

using namespace game;
using engine::The;

namespace {

// The lobby of an experienced player: all heroes, 300 relics and many items.
struct Veteran : Player {
    Veteran() : Player(Headless())
    {
        ToLobby();
        for (int stage = 1011; stage <= 1101; stage += 10) The<ChapterManager>().StagePass(stage);
        for (const int role : The<NewRoleManager>().GetAllRoleId()) UnlockHero(role);
        std::vector<AddRelicData> relics;
        for (const VORelicPokedexInfo& group : The<RelicManager>().GetRelicPokedexInfo()) {
            for (const VORelicItemInfo& relic : group.Relic) relics.push_back({relic.Id, 1});
        }
        // Repeats the relics from the start until there are 300. Each step adds one entry, so i
        // stays below the size, provided that the list is not empty at first. With 120 different
        // relics, i runs from 0 to 179 and reads the first copies from 120 on.
        for (size_t i = 0; relics.size() < 300; ++i) relics.push_back(relics[i]);
        The<RelicManager>().AddRelic(relics);
        Supply();
        Frames(120);
        // Follows the 120 frames, so that it also acts on whatever opened during them.
        ClearLobby();
    }
    static void Supply()
    {
        for (const int item : {1001, 1002, 2001}) The<ItemManager>().AddItem(item, 1'000'000, "");
    }
};

void AllRedDots(benchmark::State& state)
{
    Veteran veteran;
    for (auto _ : state) The<RedTags>().Refresh();
}

void HeroListFilled(benchmark::State& state)
{
    Veteran veteran;
    auto& forms = The<engine::Forms>();
    forms.Open(UIFormId::RoleForm);
    veteran.Frames(60);
    // Opens RoleForm again, which fills its list of heroes before the next frame is drawn.
    for (auto _ : state) {
        // The page was already opened once before the loop, so the cost of creating it is not
        // measured.
        forms.Open(UIFormId::RoleForm);
        veteran.Frames(1);
    }
}

// The measured time includes the hero list below the page, and saving to disk.
void HeldLevelUp(benchmark::State& state)
{
    Veteran veteran;
    auto& forms = The<engine::Forms>();
    forms.Open(UIFormId::RoleForm);
    forms.Open(UIFormId::RoleEquipCultivateForm, RoleEquipCultivateFormData{0, 1001, {1001, 1007}});
    veteran.Frames(60);
    auto& roles = The<NewRoleManager>();
    for (auto _ : state) {
        // Resets the saved level directly, so that each iteration tries the same upgrade from 1 to
        // 2. Without this the hero would climb to level 5, where a level-up is refused until a
        // breakthrough.
        roles.GetDBRoleInfo(1001)->roleLevel = 1;
        roles.RoleLevelUpOnce(1001);
        veteran.Frames(1);
    }
}

void ThousandTenDraws(benchmark::State& state)
{
    Veteran veteran;
    const auto& library = GetDRRecruitLib(The<RecruitManager>().GetDRRecruitCard(2).RecruitLib);
    DBRecruitProgress progress{2};
    for (auto _ : state) {
        // One iteration makes 1000 calls, so a result in milliseconds is also the time of one call
        // in microseconds.
        for (int i = 0; i < 1000; ++i) benchmark::DoNotOptimize(DrawGuaranteed(library, 2, 10, 1, progress));
    }
}

// The measured time excludes saving, which follows within a second in another thread.
void EventInAllTasks(benchmark::State& state)
{
    Veteran veteran;
    for (auto _ : state) The<TaskManager>().Count({{TaskEnum::KillMonster, 1}});
}

void TalentSum(benchmark::State& state)
{
    Veteran veteran;
    const auto& talents = The<RoleTalentManager>();
    for (auto _ : state) benchmark::DoNotOptimize(talents.GetTalentValueByType(TalentTypeEnum::TeamAddCurePercent));
}

void TasksOpened(benchmark::State& state)
{
    Veteran veteran;
    auto& forms = The<engine::Forms>();
    forms.Open(UIFormId::TaskFrom);
    veteran.Frames(60);
    for (auto _ : state) {
        forms.Open(UIFormId::TaskFrom);
        veteran.Frames(1);
    }
}

// Measures a frame of the lobby in which nothing happens, to subtract it from the other results.
void EmptyFrame(benchmark::State& state)
{
    Veteran veteran;
    for (auto _ : state) veteran.Frames(1);
}

BENCHMARK(AllRedDots)->Unit(benchmark::kMicrosecond);
BENCHMARK(HeroListFilled)->Unit(benchmark::kMicrosecond);
BENCHMARK(HeldLevelUp)->Unit(benchmark::kMicrosecond);
BENCHMARK(ThousandTenDraws)->Unit(benchmark::kMillisecond);
BENCHMARK(EventInAllTasks)->Unit(benchmark::kMicrosecond);
// Without a unit the library reports nanoseconds, which suits a call that runs no frame.
BENCHMARK(TalentSum);
BENCHMARK(TasksOpened)->Unit(benchmark::kMicrosecond);
BENCHMARK(EmptyFrame)->Unit(benchmark::kMicrosecond);

}
