/*
 * Shows the monster album as a list in reverse table order, so the first row ends up at the
 * bottom. A refresh takes the rows from MonsterManualManager and gives one to each cell, which
 * asks the manager for its state. A click only asks the manager to collect; the event that follows
 * causes the refresh. Opening the album and collecting a reward both set m_ScrollToReward, which
 * the next refresh uses up.
 */
#include "game/meta/items/monster_manual_form.h"

#include "engine/app/texts.h"
#include "game/core/asset_ids.h"
#include "game/core/enums/states.h"
#include "game/data/rows/activities.h"
#include "game/data/rows/progress.h"
#include "game/data/tables.h"
#include "game/meta/items/monster_manual_manager.h"
#include "game/save/views/pictures.h"

#include <algorithm>

namespace game {

void MonsterNode::Bind()
{
    // Reads m_Id at the time of the click, so it claims the row that Show received last.
    BindClick("collect", UISounds::CollectFromList,
              [this] { The<MonsterManualManager>().ReceiveManualReward(m_Id); });
}

void MonsterNode::Show(const DRMonsterManual* row)
{
    m_Id = row->Id;
    const DRChapterStage& stage = GetDRChapterStage(row->UnlockStageId);
    Root().SetPage(The<MonsterManualManager>().GetManualState(row->Id));
    At("MonsterIcon.function").SetPicture(Pictures::Monster(row->UnlockMonsterId));
    At("title").SetText(engine::Text("text_name_monster_" + std::to_string(row->UnlockMonsterId)));
    At("about").SetText(engine::Text("text_des_monster_" + std::to_string(row->UnlockMonsterId)));
    At("LevelNum").SetText(Format("{0}-{1}", stage.Chapter, stage.StageNumber));
    Root().SetPage("hard", stage.StageDifficulty == StageDifficulty::Hard);
    // Only the first reward is displayed: position 1 holds the item id and position 2 the amount.
    At("RewardIcon").SetPicture(Pictures::Item(row->Rewards.at(0).at(1)));
    At("RewardNum").SetText(std::to_string(row->Rewards[0].at(2)));
}

void MonsterManualForm::Bind()
{
    BindCloseButton("close", UISounds::CloseList);
    At("list").OnScroll([this] { At("bgMonsterIcons").SetScrollPosition(At("list").ScrollPosition()); });
    OnSuccessOrTip<DBMonsterManualEvent>([this](const auto&) {
        m_ScrollToReward = true;
        Refresh();
    });
}

void MonsterManualForm::OnOpened() { m_ScrollToReward = true; }

void MonsterManualForm::Refresh()
{
    auto monsters = The<MonsterManualManager>().GetAllInfo();
    std::reverse(monsters.begin(), monsters.end());
    FillList("list", monsters, [this](Widget& cell, const DRMonsterManual* row) {
        cell.SetName("Monster_" + std::to_string(row->UnlockMonsterId));
        ViewOf<MonsterNode>(cell).Show(row);
    });
    // GetNextInfo counts in table order, but the list is reversed. With 10 rows and next = 3, the
    // entry is cell 6 and the list scrolls to cell 5.
    const int next = The<MonsterManualManager>().GetNextInfo(), count = int(monsters.size());
    if (std::exchange(m_ScrollToReward, false) && next >= 0)
        At("list").ScrollTo(std::max(count - 1 - next - 1, 0), true); // shows the entry above the next reward, too
    if (!IsFirstFill()) return;
    ShowMonsters(monsters);
    AnimateCells(At("list"), ClimbIn());
}

// Draws faint monster pictures beside the list; they scroll with it.
void MonsterManualForm::ShowMonsters(const std::vector<const DRMonsterManual*>& monsters)
{
    constexpr float Height = 534;
    Widget& list = At("list");
    At("bgMonsterIcons").SetCells(int((list.ScrollRange() + list.Height()) / Height) + 1, [&](int i, Widget& cell) {
        // Picks the monster whose cell lies where the picture starts. With cells 200 high, picture
        // 2 starts at 1068 and shows monster 5. The limit keeps pictures beyond the last cell on
        // the last monster.
        const size_t monsterIndex = std::min(size_t(Height * float(i) / list.Cell(0).Height()), monsters.size() - 1);
        cell.At("icon").SetPicture(Pictures::Monster(monsters[monsterIndex]->UnlockMonsterId));
    });
}

}
