/*
 * Runs two short-lived battle forms. One fills a banner from its form data and closes when its
 * animation ends. The other waits for the requested time, makes the battle form visible again,
 * runs an optional callback and then closes itself.
 */
#include "game/battle/hud/boss_warning_form.h"

#include "game/battle/control/battle_manager.h"
#include "game/battle/hud/battle_form_data.h"
#include "game/core/asset_ids.h"
#include "game/core/common_utility.h"
#include "game/core/enums/states.h"
#include "game/core/form_ids.h"

namespace game {

constexpr UISoundId GroanSound = 20102;
constexpr UISoundId SecondGroanSound = 20103;

void BossWarningForm::OnOpened()
{
    constexpr int Banner = 20100;
    PlayUISound(Banner);
    Root().SetTouchable(false);
    const int type = Need<BossWarningFormData>().Type;
    // Type 0 selects page 0 and other values select page 1, while "kind" receives the type
    // unchanged: type 2 gives page 1 and "kind" 2.
    Root().SetPage(type == 0 ? 0 : 1);
    Root().SetPage("kind", type);
    Root().SetPage("gun", The<BattleManager>().CurrentBattleMode() == BattleModeEnum::MINIGUN);
    for (const char* stripes : {"band.upper", "band.lower"}) At(stripes).SetCells(20);
    Root().Play("t0", [this] { Close(); });
}

void BossWarningForm::PlayNormalEnemySound()
{
    PlayUISound(CommonUtility::IsPercentTrigger(50) ? GroanSound : SecondGroanSound);
}

void BossShowForm::OnOpened()
{
    m_Scope.After(Need<BossShowFormData>().CloseTime, [this] { OnPlayCallBack(); });
}

void BossShowForm::OnPlayCallBack()
{
    auto& forms = The<engine::Forms>();
    if (forms.Find(UIFormId::BattleForm)) forms.SetVisible(UIFormId::BattleForm, true);
    // The callback runs when the battle form is already visible but before this form closes. An
    // empty one is skipped.
    if (const auto& call = Need<BossShowFormData>().CallBack) call();
    CloseForm();
}

std::any BossWarningForm::Sample() { return BossWarningFormData{BossWarning::Boss, 4101}; }
}
