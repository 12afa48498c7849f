#pragma once
#include "game/meta/mall/battle_pass_manager.h"
#include "game/ui/game_form.h"

namespace game {

// Base of the battle pass pages: lists the steps of a pass with their rewards.
class PassFormBase : public GameForm {
protected:
    void Bind() override;
    void OnOpened() override { m_ScrollToReward = true; }
    void Refresh() override;
    // called when the player clicks Buy, or a paid reward without having bought the pass
    virtual void OnBuyClick() = 0;
    virtual void OnRewardTaken(const DBBattlePassCollectRewardEvent& event);
    virtual void OnBought() {}

    PassType m_Type = PassType::Fund;
    bool m_ScrollToReward = false; // true: scroll to the first reward that can be collected
    struct Sounds {
        int Close, Buy, Gift, Take;
    };
    Sounds m_Sounds{.Close = 140007, .Buy = 140002, .Gift = 140001, .Take = 140003};

private:
    void Take(const VOBattlePassRewardInfo& step);
};

class UpFundForm : public PassFormBase {
private:
    void OnBuyClick() override { The<BattlePassManager>().BuyBattlePass(m_Type); }
};

// Three battle passes in tabs. A popup previews the paid rewards before the purchase.
class BattlePassForm : public PassFormBase {
public:
    static std::any Sample() { return int(PassType::Star); }

private:
    void Bind() override;
    void OnOpened() override;
    void Refresh() override;
    void OnBuyClick() override;
    void OnRewardTaken(const DBBattlePassCollectRewardEvent& event) override;
    void OnBought() override;
};

}
