#pragma once
#include "game/battle/actors/scene_entity.h"
#include "game/battle/population/i_battle_enemy_manager.h"
#include "game/core/kinds.h"
#include "game/core/names.h"

#include <map>

namespace engine {
class Animator;
class Collider;
class Line;
}

namespace game {

struct VONewRoleInfo;

struct BattleSpiderCocoonCreateResponseEventArgs { // somebody hangs there
    int RoleId = 0;
    Vec3 BornPos;
};
struct BattleSpiderCocoonRemoveResponseEventArgs { // no longer
    int RoleId = 0;
};

// Where heroes still hang, for those who look for them.
class BattleSpiderCocoonInfoManager {
public:
    void Init(Scope& battle);
    GuidePoints GetSpiderCocoonPositions() const; // by the hero's id

private:
    std::map<int, Vec3> m_SpiderCocoonInfoDict;
};

// Over a cocoon: a cry for help, and a ring that closes while somebody works on it. On the object that hangs there;
// its children are "Info" with the text, and "Ring" with "LightSpot".
class UISpiderCocoon : public engine::Component {
public:
    void OnCreate() override;
    void OnStart() override;
    void OnFrame(float realElapsed) override;

    void Reset();
    void UpdateProgress(float passTime, float maxTime);
    void HideProgressNode();
    void HideInfo();

private:
    engine::SceneObject *m_ProgressNode = nullptr, *m_LightSpot = nullptr, *m_Info = nullptr;
    engine::Line* m_ProgressImg = nullptr;
    Scope m_Scope;
};

struct SpiderCocoonData : SceneEntityData {
    explicit SpiderCocoonData(std::shared_ptr<VONewRoleInfo> roleInfo) : VORoleInfo(std::move(roleInfo))
    {
        AssetName = engine::Name("SpiderMode/Cocoon");
    }
    const std::shared_ptr<VONewRoleInfo> VORoleInfo;
};

// Holds a hero. Who stands beside it long enough, all visits together, frees him, and he joins the team.
class SpiderCocoon : public SceneEntity {
public:
    static constexpr const engine::EntityKind& Kind = Kinds::Drop;

protected:
    void OnInit() override;
    void OnShow(engine::EntityData& data) override;
    void OnHide(bool isShutdown) override;
    void OnStay(engine::Collider& other) override;
    void OnExit(engine::Collider& other) override;

private:
    void ShowRole();
    Routine DoCocoonActivated();

    SpiderCocoonData* m_Data = nullptr;
    UISpiderCocoon* m_UiSpiderCocoon = nullptr;
    Ref<engine::SceneObject> m_Role; // once his looks are loaded
    float m_ActiveTimer = 0;         // seconds that somebody stood there; two count double
    int m_EffectEntityId1 = 0;
    bool m_IsActivated = false;
};

}
