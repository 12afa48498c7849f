#include "game/meta/items/player_upgrade_tips_form.h"

#include "engine/app/texts.h"
#include "engine/motion/tween.h"
#include "game/data/shapes.h"
#include "game/meta/items/level_words.h"
#include "game/meta/items/player_manager.h"
#include "game/meta/items/reward_popup.h"

namespace game {

using engine::Text;

std::any PlayerUpgradeTipsForm::Sample() { return VOPlayerUpgradeTipData{4, 5}; }

void PlayerUpgradeTipsForm::Bind() { CloseBy("mainPanel.close", 10001); }

void PlayerUpgradeTipsForm::Opened()
{
    const auto& data = Need<VOPlayerUpgradeTipData>();
    const VOPlayerUpgradeReward* feature = nullptr; // the last one
    for (const VOPlayerUpgradeReward& reward : data.Rewards) {
        if (reward.RewardType != LevelHero) feature = &reward;
    }
    Widget& panel = At("mainPanel");
    panel.SetPage("statu", feature != nullptr);
    if (feature) {
        const LevelWords words = WordsOf(feature->RewardType, feature->RewardId);
        const bool isNew = feature->RewardType == LevelFunction;
        panel.At("function.functionUnLock")
            .SetText(Text(isNew ? "text_Upgradepopup_1022" : "text_Upgradepopup_1023"));
        panel.At("function.functionIcon").SetPicture(words.Icon);
        panel.At("function.functionName").SetText(words.Name);
        panel.At("function.functionContent").SetText(words.Content);
    }
    panel.At("lv1").SetText(std::to_string(data.OrgLevel));
    const int next = data.OrgLevel + 1;
    panel.At("lv2").SetText(std::to_string(next));
    engine::To(
        m_Scope, [next] { return next; }, [this](int level) { At("mainPanel.lv2").SetText(std::to_string(level)); },
        data.Level, 0.6f)
        .Delay(0.7f)
        .RealTime();
    CheckGuide();
}

void PlayerUpgradeTipsForm::Closed()
{
    const auto& data = Need<VOPlayerUpgradeTipData>();
    if (!data.Granted.OriginUIItemInfos.empty()) ShowGetReward(data.Granted);
    if (data.CloseCallback) data.CloseCallback();
}

}
