/*
 * Shows the player levels with the highest on top, and lets the player collect level rewards
 * through PlayerManager. Refresh reverses the manager's list, stores its highest and lowest level,
 * and fills the cells; ListIndex needs these two bounds to turn a level into a cell. The
 * background pictures and the first scroll come after the cells are filled, and only on the first
 * fill. Later refreshes, such as after a collected reward, keep the scroll position and the
 * pictures.
 */
#include "game/meta/items/player_level_form.h"

#include "engine/app/texts.h"
#include "engine/base/random.h"
#include "game/core/asset_ids.h"
#include "game/core/enums/states.h"
#include "game/core/form_ids.h"
#include "game/data/cell_readers.h"
#include "game/meta/heroes/new_role_manager.h"
#include "game/meta/items/function_info.h"
#include "game/meta/items/player_manager.h"
#include "game/meta/items/prop_item.h"
#include "game/meta/items/reward_popup.h"
#include "game/meta/items/reward_utility.h"
#include "game/save/views/pictures.h"
#include "game/save/views/role_view.h"

#include <algorithm>

namespace game {

constexpr UISoundId PreviewSound = 100002;
constexpr UISoundId LevelHelpSound = 100003;
constexpr UISoundId CurrentLevelSound = 100004;
constexpr UISoundId LevelHelpCloseSound = 100005;

// ---- A level in the list

void PlayerLevelNode::Bind()
{
    // Both clicks read the members when they happen, so they act on the level and hero that Show
    // stored last.
    BindClick("collect", UISounds::CollectFromList,
              [this] { The<PlayerManager>().ReceivePlayerLevelReward(m_NodeLevel); });
    BindClick("preview", PreviewSound,
              [this] { ShowReward(RewardUtility::VORoleInfoToVOUIItemInfo(VONewRoleInfo(m_RoleId))); });
}

void PlayerLevelNode::Show(const VOPlayerLevelRewardInfo& level, float reached)
{
    m_NodeLevel = level.PlayerLevel;
    Root().SetPage("rewardType", level.RewardType);
    Root().SetPage("status", level.State);
    Root().SetPage("isReached", reached >= float(level.PlayerLevel));
    At("LevelNum").SetText(level.StageLevelCondition);
    // The bar reaches the middle of a cell exactly when its level is reached. With reached = 4.75,
    // the cell of level 4 is full (1.25 is cut to 1) and that of level 5 is a quarter full.
    At("progress").SetHeight(Root().Height() * std::clamp(reached - float(level.PlayerLevel) + 0.5f, 0.f, 1.f));
    // The cell has two fixed item slots. A slot without an item is hidden, which also clears what
    // an earlier level showed there.
    for (size_t i = 0; i < 2; ++i) {
        Widget& cell = At("props.item_" + std::to_string(i + 1));
        cell.SetVisible(i < level.ItemInfo.size());
        if (i < level.ItemInfo.size()) ViewOf<PropItem>(cell).Show(level.ItemInfo[i]);
    }
    if (level.RoleInfo) {
        m_RoleId = level.RoleInfo->RoleId;
        At("role").SetPicture(level.RoleInfo->RoleImage);
        At("roleName").SetText(level.RoleInfo->RoleName);
    } else if (level.FunctionId) {
        const VOFunctionInfo info(level.RewardType, level.FunctionId);
        At("role").SetPicture(info.FunctionIcon);
        // The name comes from the id of the level row, while the icon comes from the feature id.
        At("roleName").SetText(engine::Text(Format("text_player_{0}", level.Id)));
    }
}

// ---- List of levels

void PlayerLevelForm::Bind()
{
    BindCloseButton("close", UISounds::CloseList);
    BindClick("tipBtn", LevelHelpSound, [] { The<engine::Forms>().Open(UIFormId::PlayerLevelTipsForm); });
    BindClick("bottomBtn", CurrentLevelSound, [this] { CurrentPos(true); });
    At("list").OnScroll([this] {
        const int next = ListIndex(The<PlayerManager>().GetPlayerLevel() + 1);
        Widget& list = At("list");
        // Shows the button only if the next level lies below the visible part. If the player has
        // scrolled down past it, the button stays hidden.
        At("bottomBtn").SetVisible(!list.IsInView(next) && list.Cell(next).Y() > list.ScrollPosition());
        At("bgRoleIcons").SetScrollPosition(list.ScrollPosition());
    });
    OnSuccessOrTip<DBPlayerLevelRewardReceiveEvent>([this](const auto&) { Refresh(); });
}

void PlayerLevelForm::Refresh()
{
    const auto& player = The<PlayerManager>();
    const VOPlayer info = player.GetPlayerInfo();
    auto levels = player.GetPlayerLevelRewardInfoList();
    std::reverse(levels.begin(), levels.end());
    if (levels.empty()) return;
    m_Highest = levels.front().PlayerLevel;
    m_Lowest = levels.back().PlayerLevel;

    // The lower limit of 1 avoids a division by zero when the level needs no experience.
    const float reached = float(info.PlayerLevel) + float(info.PlayerExp) / float(std::max(info.PlayerExpMax, 1));
    At("playerLevel").SetText(std::to_string(info.PlayerLevel));
    At("experience")
        .SetText(player.IsMaxPlayerLevel() ? engine::Text("text_role_1_prompt_levelmax")
                                           : Format("{0} / {1}", info.PlayerExp, info.PlayerExpMax));
    FillList("list", levels, [&](Widget& cell, const VOPlayerLevelRewardInfo& level) {
        cell.SetName("Level_" + std::to_string(level.PlayerLevel));
        ViewOf<PlayerLevelNode>(cell).Show(level, reached);
    });
    // The steps below need the filled list: ShowHeroes reads its scroll range, and CurrentPos uses
    // m_Highest and m_Lowest.
    if (!IsFirstFill()) return;
    ShowHeroes();
    CurrentPos(false);
    AnimateCells(At("list"), ClimbIn());
}

// Draws faint pictures of random heroes behind the list; they scroll with it.
void PlayerLevelForm::ShowHeroes()
{
    const auto& heroes = The<NewRoleManager>().GetAllRoleId();
    Widget &list = At("list"), &pictures = At("bgRoleIcons");
    constexpr float Height = 534;
    // Rounds down and adds one picture, so the strip covers the whole scroll length: a length of
    // 3000 gives 5 + 1 = 6 pictures.
    pictures.SetCells(int((list.ScrollRange() + list.Height()) / Height) + 1, [&](int i, Widget& cell) {
        // Repeats the color pages 2, 1, 0 down the strip.
        cell.SetPage("color", 2 - i % 3);
        const int heroIndex = The<engine::VisualRandom>().Int(0, int(heroes.size()));
        if (!heroes.empty()) cell.At("icon").SetPicture(Pictures::RoleImage(heroes[size_t(heroIndex)]));
    });
}

// Assumes that the listed levels have no gaps. With levels 2 to 50, level 50 is cell 0 and level 2
// is cell 48; level 52 is limited to 50 and also gives cell 0.
int PlayerLevelForm::ListIndex(int level) const { return m_Highest - std::clamp(level, m_Lowest, m_Highest); }

void PlayerLevelForm::CurrentPos(bool ani)
{
    const auto levels = The<PlayerManager>().GetPlayerLevelRewardInfoList();
    // This list is in table order, not reversed as in Refresh, so the search finds the ready
    // reward that comes first in the table.
    const auto ready = std::find_if(levels.begin(), levels.end(),
                                    [](const auto& level) { return level.State == RewardState::Ready; });
    const int level = ready == levels.end() ? The<PlayerManager>().GetPlayerLevel() : ready->PlayerLevel;
    // If level 5 has a reward ready, the target is the cell of level 7, which lies two cells
    // above. Near the top, ListIndex limits the target to the highest level.
    At("list").ScrollTo(ListIndex(level + 2), true, ani); // also shows the two levels that follow `level`
}

void PlayerLevelTipsForm::CloseBtn()
{
    PlayUISound(LevelHelpCloseSound);
    WindowForm::CloseBtn();
}

}
