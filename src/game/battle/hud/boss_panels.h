#pragma once
#include "game/ui/view.h"

namespace game {

class SceneEntity;

// Shows the boss's portrait, name and five layers of HP.
class BattleFormBossInfoPanel : public View {
public:
    using View::View;

private:
    void Bind() override;
    void OnOpened() override;
    void SetBossHp(int hp, int maxHp, bool isAddHp);

    int m_CurrentHp = 0;
    engine::Tween m_HpTween, m_Healing;
};

// A speech bubble above a boss, visible for a few seconds.
class BattleFormBossPopupBubble : public View {
public:
    using View::View;

private:
    void Bind() override;
    void OnOpened() override
    {
        BossTransform = nullptr;
        SetVisible(false);
    }
    void Update(float elapsed, float realElapsed) override;
    Ref<engine::SceneObject> BossTransform;
    float TimeCount = 0;
};

// The speech bubble of the waiting recruit who is nearest to the leader. Hidden from players who have merged heroes
// three times. It also explains how to collect the first gear.
class BattleFormComposeSign : public View {
public:
    using View::View;

private:
    void Bind() override;
    void OnOpened() override { SetVisible(false); }
    void Update(float elapsed, float realElapsed) override;
    bool HasLearntMerging() const;

    std::vector<Ref<SceneEntity>> m_Friends;
    Ref<SceneEntity> m_Gear;
};

// Portrait of an elite that the player meets for the first time.
class BattleFormMonsterNewTipsPanel : public View {
public:
    using View::View;

private:
    void Bind() override;
    void OnOpened() override { SetVisible(false); }
    Routine Show(int monsterId);
    engine::Scope m_PortraitScope{m_Scope}; // ends when the next portrait is shown
};

}
