#pragma once
#include "game/meta/mall/battle_pass_manager.h"
#include "game/ui/game_form.h"

namespace game {

// A way through the chapters, step by step, with what each pays.
class PassFormBase : public GameForm {
protected:
    void Bind() override;
    void Opened() override { m_LookAt = true; }
    void Refresh() override;
    virtual void Offer() = 0; // the better half is asked for and not paid for
    virtual void Taken(const DBBattlePassCollectRewardEvent& event);
    virtual void Bought() {}

    PassType m_Type = PassType::Fund;
    bool m_LookAt = false; // the first step that can be taken comes into view
    struct Sounds {
        int Close, Buy, Gift, Take;
    };
    Sounds m_Sounds{.Close = 140007, .Buy = 140002, .Gift = 140001, .Take = 140003};

private:
    void Take(const VOBattlePassRewardInfo& step);
};

class UpFundForm : public PassFormBase {
private:
    void Offer() override { The<BattlePassManager>().BuyBattlePass(m_Type); }
};

// Three passes behind tabs; what the better half would bring is shown before it is bought.
class BattlePassForm : public PassFormBase {
public:
    static std::any Sample() { return int(PassType::Star); }

private:
    void Bind() override;
    void Opened() override;
    void Refresh() override;
    void Offer() override;
    void Taken(const DBBattlePassCollectRewardEvent& event) override;
    void Bought() override;
};

}
