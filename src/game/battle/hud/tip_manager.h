#pragma once
#include "game/battle/hud/one_at_a_time.h"
#include "game/ui/game_form.h"

namespace game {

struct BattleTipEventArgs {
    std::string TipContent;
    float Time = 0; // seconds, real
};

// The short texts that tell what happens in a battle.
struct TipManger {
    static void ShowTip(const std::string& text, float time) { Fire(BattleTipEventArgs{text, time}); }
    static void ShowComposite() { Show("text_Tips_1001"); } // a recruit comes down
    static void EnterSpider() { Show("text_Tips_2001"); }
    static void EnterMiniGun() { Show("text_Tips_2008"); }

private:
    static void Show(const std::string& key);
};

// Shows them one after the other, over lobby and battle.
class InfoTipForm : public GameForm {
public:
    static std::any Sample() { return {}; }

private:
    void Bind() override;
    void Opened() override;
    void Show();
    OneAtATime<BattleTipEventArgs> m_Tips;
};

}
