/*
 * Sends battle messages as events and shows them in a form. TipManger looks up the texts and fires
 * BattleTipEventArgs; InfoTipForm queues them in m_Tips, and a timer in m_MessageScope leads from
 * each message to the next. The two sides share no state but the events.
 */
#include "game/battle/hud/tip_manager.h"

#include "engine/app/texts.h"
#include "game/battle/queries.h"

namespace game {

static void ShowInFight(const BattleTipEventArgs& tip)
{
    // Drops messages once the battle is finished; ShowResult fires directly to get past this
    // check.
    if (!IsBattleFinish()) Fire(tip);
}

void TipManger::ShowTip(const std::string& text, float time) { ShowInFight({text, time}); }
void TipManger::Show(const std::string& key) { ShowTip(engine::Text(key), 5); }
void TipManger::ShowResult(const std::string& key) { Fire(BattleTipEventArgs{engine::Text(key), 5}); }

void TipManger::RoadOfTrialShowLayerTip(int layer) { ShowTip(engine::Text("text_trial_currentbattle", layer), 2.5f); }

void TipManger::RoadOfTrialFinishTip() { ShowTip(engine::Text("text_Levelpopup_Finished"), 2.5f); }

void TipManger::ShowShortTip(const char* key, int roleId)
{
    // The hero's name is itself a translated text, so it is looked up before it is inserted into
    // the message.
    const std::string name = engine::Text(Format("text_name_role_{0}", roleId));
    ShowInFight({engine::Text(key, name), 3, true});
}

void TipManger::RoleDown(int roleId) { ShowShortTip("text_Tips_1003", roleId); }
void TipManger::RoleMerges(int roleId) { ShowShortTip("text_Tips_1004", roleId); }
void TipManger::RoleJoins(int roleId) { ShowShortTip("text_Tips_1005", roleId); }
void TipManger::RoleGrows(int roleId) { ShowShortTip("text_Tips_1006", roleId); }

template <class F>
void InfoTipForm::Remove(F isOver)
{
    m_Tips.Remove(isOver);
    if (!m_Tips.IsEmpty()) return;
    // Stops the timer of the removed message, which would otherwise still call Next.
    m_MessageScope.End();
    At("tip").SetVisible(false);
}

void InfoTipForm::Bind()
{
    On<BattleTipsOverEventArgs>([this](const auto&) { Remove([](const auto&) { return true; }); });
    On<BattleTipEventArgs>([this](const BattleTipEventArgs& tip) {
        // Comes before Add, so that the new message does not wait behind a replaceable one.
        Remove([](const BattleTipEventArgs& queued) { return queued.IsReplaceable; });
        if (!m_Tips.Add(tip)) return;
        At("tip").SetVisible(true);
        At("tip").Play("ShowAni");
        Show();
    });
}

void InfoTipForm::OnOpened()
{
    Remove([](const auto&) { return true; });
}

void InfoTipForm::Show()
{
    At("tip").SetPage(m_Tips.Shown().IsReplaceable);
    At("tip.tip").SetText(m_Tips.Shown().TipContent);
    const auto next = [this] { m_Tips.Next() ? Show() : At("tip").SetVisible(false); };
    m_MessageScope.Begin();
    // Real time keeps a message readable equally long at each battle speed.
    m_MessageScope.After(m_Tips.Shown().Time, next, engine::Time::Real);
}

}
