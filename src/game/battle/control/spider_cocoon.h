#pragma once
#include "game/battle/control/timed_visit.h"
#include "game/battle/population/battle_enemy_manager.h"

#include <map>

namespace game {

struct VONewRoleInfo;

struct BattleSpiderCocoonCreateResponseEventArgs { // a cocoon with a hero appeared
    int RoleId = 0;
    Vec3 BornPos;
};
struct BattleSpiderCocoonRemoveResponseEventArgs { // the hero was freed from the cocoon
    int RoleId = 0;
};

// The positions of heroes who are still in cocoons, for the arrows that point to them.
class BattleSpiderCocoonInfoManager {
public:
    void Init(Scope& battle);
    GuidePoints GetSpiderCocoonPositions() const; // positions of the cocoons, with the ids of the heroes inside

private:
    std::map<int, Vec3> m_SpiderCocoonInfoDict;
};

// Above a cocoon: a call for help (child "Info"), and a ring that closes while a hero opens the cocoon.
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

// Holds a hero. If another hero stands beside it long enough, the captive is freed and joins the team.
class SpiderCocoon : public TimedVisitTrigger {
public:
    SpiderCocoon() : TimedVisitTrigger(3) {}

private:
    void OnInit() override;
    void OnShow(engine::EntityData& data) override;
    void OnHide(bool isShutdown) override;
    float Duration() const override;
    void OnActivated() override;
    void ShowRole();
    Routine DoCocoonActivated();

    SpiderCocoonData* m_Data = nullptr;
    UISpiderCocoon* m_UiSpiderCocoon = nullptr;
    Ref<engine::SceneObject> m_Role; // null until the hero's model is loaded
    int m_EffectEntityId1 = 0;
};

}
