/*
 * Compares what the whole game registers at run time with the rows, names and query types that
 * need it. Forms, red tags and saved modules are checked once; queries need a visit to several
 * battles, because some handlers exist only there.
 */
#include "engine/app/tables.h"
#include "game/core/constants.h"
#include "game/core/db_modules.h"
#include "game/core/query.h"
#include "game/core/red_tags.h"
#include "game/data/rows/system.h"
#include "game/run/features.h"
#include "game/save/saved_feature.h"
#include "tests/game/battle/battle_game.h"

#include <set>

using namespace battles;

// Every type of Query has a handler, in the lobby or in a battle of some mode.
TEST(WholeGame, HandlesEveryQuestionFormDotAndModule)
{
    BattleGame game;
    EXPECT_TRUE(The<RedTags>().LeavesWithoutCheck().empty()) << The<RedTags>().LeavesWithoutCheck().front();
    for (const DRUIForm* row : engine::Rows<DRUIForm>().All())
        EXPECT_TRUE(The<engine::Forms>().Has(UIFormId(row->Id))) << row->AssetName;

    std::set<std::string> saved;
    for (const SavedBase* feature : ArchivedFeatures()) saved.insert(feature->Module());
    using namespace Constant::DBModule;
    for (const char* module : {Item,          NewRole,   Chapter,    Recruit,      Constant::DBModule::Player,
                               Task,          Signin,    BattlePass, DailyMission, PermanentAdFreeGift,
                               MonsterManual, Mall,      NewGuide,   AdsReward,    OffLineReward,
                               SurviveWay,    TrialLand, Vip,        ChipSystem,   Relic})
        EXPECT_TRUE(saved.contains(module)) << module;

    const std::vector<std::string> inLobby = UnhandledQueries();
    // Starts with the queries that the lobby leaves open. Each battle removes those that it
    // handles, so what remains at the end was handled nowhere.
    std::set<std::string> never(inLobby.begin(), inLobby.end());
    for (const int stage : {1011, 100001, 200001, 300001, 400001, 500001}) {
        game.Enter(stage);
        const std::vector<std::string> now = UnhandledQueries();
        std::erase_if(never, [&](const std::string& name) { return !Contains(now, name); });
        // Goes back to the lobby, so that the next Enter starts from there like the first one.
        Fire(BackToMenu{});
        game.RunTo<ProcedureMenu>();
        game.ToLobby();
    }
    never.erase("HasNetwork");        // only handled on phones
    never.erase("IsSceneArtLoading"); // only handled while a scene loads
    // The message is evaluated only if the check fails, and then the set has a first entry.
    EXPECT_TRUE(never.empty()) << *never.begin();
}
