#pragma once
#include "game/ui/view.h"

namespace game {

class SceneEntity;

// The boss's face, name and five layers of health.
class BattleFormBossInfoPanel : public View {
public:
    using View::View;

private:
    void Bind() override;
    void Opened() override;
    void SetBossHp(int hp, int maxHp, bool isAddHp);

    int m_CurrentHp = 0;
    engine::Tween m_HpTween, m_Healing;
};

// What a boss says, over its head, for a few seconds.
class BattleFormBossPopupBubble : public View {
public:
    using View::View;

private:
    void Bind() override;
    void Opened() override { BossTransform = nullptr, SetVisible(false); }
    void Update(float elapsed, float realElapsed) override;
    Ref<engine::SceneObject> BossTransform;
    float TimeCount = 0;
};

// What a waiting recruit says, until a hero walks into it. Of several the one nearest to the leader speaks. Players
// who have merged heroes three times need no words. The first gear of a search says where to stand.
class BattleFormComposeSign : public View {
public:
    using View::View;

private:
    void Bind() override;
    void Opened() override { SetVisible(false); }
    void Update(float elapsed, float realElapsed) override;
    bool KnowsMerging() const;
    bool FindRoom(); // moves aside from messages at the left edge; false: a wide message is shown there

    std::vector<Ref<SceneEntity>> m_Friends;
    Ref<SceneEntity> m_Gear;
};

// The face of an elite that the player meets for the first time.
class BattleFormMonsterNewTipsPanel : public View {
public:
    using View::View;

private:
    void Bind() override;
    void Opened() override { SetVisible(false); }
    Routine Show(int monsterId);
    engine::Scope m_Turn{m_Scope}; // of the shown one
};

}
