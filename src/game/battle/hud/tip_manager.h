#pragma once
#include "game/battle/hud/display_queue.h"
#include "game/ui/game_form.h"

namespace game {

struct BattleTipEventArgs {
    std::string TipContent;
    float Time = 0;             // seconds of real time that the message is visible
    bool IsReplaceable = false; // true: the next message replaces this one
};
struct BattleTipsOverEventArgs {};

// Short messages that explain what happens in a battle. They end with its result, except those of ShowResult.
struct TipManger {
    static void ShowTip(const std::string& text, float time);
    static void EndTips() { Fire(BattleTipsOverEventArgs{}); } // also discards messages that wait
    static void RoleDown(int roleId);                          // says that a hero has died
    static void RoleMerges(int roleId);                        // says that a recruit has merged with a hero
    static void RoleJoins(int roleId);
    static void RoleGrows(int roleId); // says that the content of a crate has made a hero stronger
    static void ShowComposite() { Show("text_Tips_1001"); } // asks the player to fetch a recruit who has landed
    static void ShowHurry() { Show("text_Tips_1002"); }     // says that the boss soon removes crates and recruits
    static void EnterSpider() { Show("text_Tips_2001"); }
    static void StartGuard() { Show("text_Tips_2002"); }
    static void StartCollection() { Show("text_Tips_2003"); }
    static void GuardSuccess() { Show("text_Tips_2004"); }
    static void CollectSuccess() { ShowResult("text_Tips_2005"); }
    static void StoryGuardCarFail() { ShowResult("text_Tips_2006"); }
    static void StoryCollectFail() { Show("text_Tips_2007"); }
    static void EnterMiniGun() { Show("text_Tips_2008"); }
    static void Boss_EleSawMan_CanageStage() { Show("text_Tips_3001"); }
    static void Boss_Bride_Mirror() { Show("text_Tips_3002"); }
    static void RoadOfTrialShowLayerTip(int layer);
    static void RoadOfTrialFinishTip();

private:
    static void Show(const std::string& key);
    static void ShowResult(const std::string& key);        // says how a story ended; also visible after the result
    static void ShowShortTip(const char* key, int roleId); // shows a message that the next message replaces at once
};

// Shows short messages one after the other, in the lobby and in battles.
class InfoTipForm : public GameForm {
public:
    static std::any Sample() { return {}; }

private:
    void Bind() override;
    void OnOpened() override;
    void Show();
    template <class F>
    void Remove(F isOver);

    DisplayQueue<BattleTipEventArgs> m_Tips;
    engine::Scope m_MessageScope{m_Scope}; // ends when the next message is shown
};

}
