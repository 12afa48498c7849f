/*
 * Shows one teaching page, chosen by the mode in the form's data, and keeps it open for a few
 * seconds of wall time before it can be confirmed. The button panels lock themselves and count
 * down on their own, while the monster page is timed by the form. Both kinds of button end in
 * OnBtnClick, which runs the completion action and closes the form.
 */
#include "game/battle/hud/battle_teaching_form.h"

#include "engine/app/texts.h"
#include "engine/base/clock.h"
#include "game/battle/hud/battle_form_data.h"
#include "game/save/views/pictures.h"

#include <cmath>

namespace game {

namespace {
constexpr double ReadingTime = 3;
constexpr int MonsterTip = 5;

struct UIAirDropItemInfo {
    int ItemId;
    const char* Desc;
};
constexpr UIAirDropItemInfo SpidersCrates[] = {{20101, "text_hint_Spider_3"},
                                               {20201, "text_hint_Spider_4"},
                                               {20301, "text_hint_Spider_5"},
                                               {20401, "text_hint_Spider_6"}};

// Uses wall time, so that the player does not wait longer on a slow machine.
double GetUnlockTime() { return The<engine::Clock>().WallTime() + ReadingTime; }
// Rounds up, so 2.1 s left gives 3, and 0 appears only once the time is really over. Times in the
// past also give 0.
int SecondsTo(double end) { return std::max(int(std::ceil(end - The<engine::Clock>().WallTime())), 0); }
}

// Since the remaining time is never negative, -1 makes the next Update draw the button again.
// Until then IsReady is false.
void BattleTeachingFormButton::OnOpened() { m_ShownSeconds = -1; }

void BattleTeachingFormButton::Update(float, float)
{
    if (!Root().IsShown()) return; // the form shows another lesson
    // The lock starts when the page is first seen, not when the form opens. OnOpened keeps this
    // time, so the same button does not lock again later.
    if (m_UnlockTime == 0) m_UnlockTime = GetUnlockTime();
    const int remaining = SecondsTo(m_UnlockTime);
    // The exchange stores the new number and returns the old one, so the widgets change only when
    // the whole second does.
    if (std::exchange(m_ShownSeconds, remaining) == remaining) return;
    Root().SetPage(remaining > 0 ? 0 : 1);
    At("text2").SetText(Format("({0}s)", remaining));
}

void BattleTeachingForm::Bind()
{
    for (const char* page : {"panelRisingStar", "panelSkill", "panelHowToPlayMiniGun", "panelHowToPlaySpider"}) {
        const std::string button = Format("{0}.btnGet", page);
        const auto& countdown = Panel<BattleTeachingFormButton>(button);
        // The click is bound from the start and has no effect until the countdown shows 0.
        BindClick(button, [this, &countdown] {
            if (countdown.IsReady()) OnBtnClick();
        });
    }
    // Needs no check of the time, because Update hides this button until the countdown is over.
    BindClick("panelMonsterTip.confirmBtn", [this] { OnBtnClick(); });
    At("panelSkill.textContent")
        .SetText(engine::Text("text_hint_Skill") + "\n" + engine::Text("text_hint_skillsteaching"));
    FillList("panelHowToPlaySpider.list", SpidersCrates, [](Widget& cell, const UIAirDropItemInfo& item) {
        cell.At("icon").SetPicture(Format("Ui_BattleTeaching/icon_airdrop_{0}", item.ItemId));
        cell.At("text").SetText(engine::Text(item.Desc));
    });
}

void BattleTeachingForm::OnOpened()
{
    const auto& data = Need<BattleTeachingFormData>();
    Root().SetPage(data.ShowMode);
    // Set at every opening, so the monster page locks each time, unlike the buttons of the other
    // pages.
    m_UnlockTime = GetUnlockTime();
    if (data.ShowMode == MonsterTip) ShowMonsterTip(data.ImageId);
}

void BattleTeachingForm::ShowMonsterTip(int monsterId)
{
    At("panelMonsterTip.name").SetText(engine::Text(Format("text_name_monster_{0}", monsterId)));
    At("panelMonsterTip.image").SetPicture(Pictures::Address("Icon_Monster/icon_monster_", monsterId, "_01_t"));
    At("panelMonsterTip.words").SetText(engine::Text(Format("text_des_monster_{0}", monsterId)));
}

void BattleTeachingForm::Update(float, float)
{
    const int remaining = SecondsTo(m_UnlockTime);
    At("panelMonsterTip.confirmBtn").SetVisible(remaining == 0);
    At("panelMonsterTip.countdown").SetVisible(remaining > 0);
    At("panelMonsterTip.countdown.title")
        .SetText(Format("{0} ({1}s)", engine::Text("text_hint_MonsterTip_btn"), remaining));
}

void BattleTeachingForm::OnBtnClick()
{
    // The copy keeps the action alive while it runs, even if the form's data changes during the
    // call.
    const auto done = Need<BattleTeachingFormData>().CompleteAction;
    if (done) done();
    CloseForm();
}

std::any BattleTeachingForm::Sample() { return BattleTeachingFormData{4, {}, 1102}; }

}
