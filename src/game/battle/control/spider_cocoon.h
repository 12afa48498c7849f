#pragma once
#include "game/battle/control/timed_visit.h"
#include "game/battle/population/battle_enemy_manager.h"

#include <map>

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

// Over a cocoon: a cry for help, and a ring that closes while somebody works on it. "Info" has the text.
class UISpiderCocoon : public ProgressRing {
public:
    void OnCreate() override;
    void OnStart() override;
    void OnFrame(float realElapsed) override;
    void ShowInfo(bool isShow) { m_Info->SetActive(isShow); }

private:
    engine::SceneObject* m_Info = nullptr;
    Scope m_Scope;
};

struct SpiderCocoonData : SceneEntityData {
    explicit SpiderCocoonData(std::shared_ptr<VONewRoleInfo> roleInfo) : VORoleInfo(std::move(roleInfo))
    {
        AssetName = engine::Name("SpiderMode/Cocoon");
    }
    const std::shared_ptr<VONewRoleInfo> VORoleInfo;
};

// Holds a hero. Who stands beside it long enough frees him, and he joins the team.
class SpiderCocoon : public TimedVisit {
public:
    SpiderCocoon() : TimedVisit(3) {}

private:
    void OnInit() override;
    void OnShow(engine::EntityData& data) override;
    void OnHide(bool isShutdown) override;
    float Duration() const override;
    void Activated() override;
    void ShowRole();
    Routine DoCocoonActivated();

    SpiderCocoonData* m_Data = nullptr;
    UISpiderCocoon* m_UiSpiderCocoon = nullptr;
    Ref<engine::SceneObject> m_Role; // once his looks are loaded
    int m_EffectEntityId1 = 0;
};

}
