#pragma once
#include "game/battle/hud/one_at_a_time.h"
#include "game/battle/population/i_battle_role_group.h"
#include "game/ui/view.h"

#include <set>

namespace game {

struct BattleShowGuidePointEventArgs;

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

// Skills climb a track as they charge; what is ready waits on top.
class BattleFormRoleItemPanel : public View {
public:
    using View::View;

private:
    void Bind() override;
    void Opened() override;
    void Update(float elapsed, float realElapsed) override;
    void PlayCasterEffect(int skillId);
    struct RoleItem {
        int SkillId = 0, RoleEntityId = 0;
        Widget* Item = nullptr;
    };
    RoleItem& ItemOf(const BattleUIRoleInfo& info);
    Widget& TakeItem(const BattleUIRoleInfo& info); // from the pool, showing this one

    std::vector<BattleUIRoleInfo> m_RoleInfos; // filled anew each frame
    std::vector<RoleItem> m_RoleItemList;
    std::vector<Widget*> m_ItemPool;
    std::set<int, std::less<>, engine::PoolAllocator<int>> m_SkillCasting; // cast, and not charging anew yet
    int m_StackNum = 0;
};

// 1, 1.5 or 2 times as fast; kept for the next battle.
class BattleFormSpeedUpPanel : public View {
public:
    using View::View;

private:
    void Bind() override;
    void Opened() override;
    void Apply(float multiple);
    int m_SpeedUpState = 0;
};

// What a boss says, over its head, for a few seconds.
class BattleFormBossPopupBubble : public View {
public:
    using View::View;

private:
    void Bind() override;
    void Opened() override { SetVisible(false); }
    void Update(float elapsed, float realElapsed) override;
    Ref<engine::SceneObject> BossTransform;
    float TimeCount = 0;
};

// The face of an elite that the player meets for the first time.
class BattleFormMonsterNewTipsPanel : public View {
public:
    using View::View;

private:
    void Bind() override;
    void Opened() override { SetVisible(false); }
    Ref<engine::GameTimer> m_Hiding;
};

// At the edge of the screen: who is beyond it, and how far from the leader.
class BattleFormPointGuidePanel : public View {
public:
    using View::View;

private:
    void Bind() override;
    void Opened() override;
    void Show(const BattleShowGuidePointEventArgs& event);
    struct Indicator {
        Widget* Item = nullptr;
        int Metres = -1; // as written
    };
    void Place(Indicator& indicator, Vec2 point, float distance);

    std::array<std::vector<Indicator>, 3> m_DirectionDic; // by kind, used again and again
};

// How much a big skill did: one banner after the other.
class BattleFormBattleReportPanel : public View {
public:
    using View::View;
    static std::string ShortForm(int64_t damage); // cut off, never rounded

private:
    void Bind() override;
    void Opened() override;
    void Play();
    struct Report {
        int RoleId;
        int64_t TotalDamage;
    };
    OneAtATime<Report> m_ReportInfoQueue;
};

}
