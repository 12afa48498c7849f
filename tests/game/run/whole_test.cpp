#include "engine/app/tables.h"
#include "game/core/question.h"
#include "game/data/rows/system.h"
#include "game/save/red_tags.h"
#include "tests/game/battle/battle_game.h"

#include <algorithm>
#include <iterator>
#include <set>

using namespace battles;

// Whatever one room asks of another, somebody answers: in the lobby or in a battle.
TEST(Whole, NoQuestionFormOrDotIsLeftAlone)
{
    BattleGame game;
    const std::vector<std::string> inLobby = Unanswered();
    for (const int dot : The<RedTags>().Unasked())
        EXPECT_TRUE(dot == 1019 || dot == 1020 || dot == 1022) << dot; // the tower's
    for (const DRUIForm* row : engine::Rows<DRUIForm>().All())
        EXPECT_TRUE(The<engine::Forms>().Has(UIFormId(row->Id))) << row->AssetName;

    game.Fight(1011);
    const std::vector<std::string> inBattle = Unanswered();
    std::vector<std::string> never;
    std::set_intersection(inLobby.begin(), inLobby.end(), inBattle.begin(), inBattle.end(),
                          std::back_inserter(never));
    const std::set<std::string> elsewhere{"HasNetwork",       // a phone
                                          "IsSceneArtComing", // a scene that loads
                                          "SceneMiniGun",     // the rampart
                                          "CanResumeTower",   "GetTalentValueByType",
                                          "GetTrialLandShop", "TrialDifficultyId"}; // nor is the tower
    for (const std::string& question : never) EXPECT_TRUE(elsewhere.contains(question)) << question;
}
