#include "game/scene/executers.h"

#include "engine/base/registry.h"
#include "engine/base/text.h"
#include "engine/world/physics.h"
#include "game/battle/enemies/enemy.h"
#include "game/scene/scene_triggers.h"
#include "game/unused/register.h"

// More that triggers can set off.
namespace game {

using engine::Animator;
using engine::Body;
using engine::Component;
using engine::SceneObject;
using engine::Tied;

namespace {

struct OverTurnExecuter : Component { // needs no trigger: who walks in throws over what is in his way
    void OnEnter(engine::Collider& other) override
    {
        if (auto* enemy = other.Object().Get<Enemy>()) enemy->IsOverturn = true;
    }
};

struct DoorInfo {
    Tied<Animator> anim;
    std::string animClip;
    Tied<SceneObject> DoorWayObj; // the way that it opens
    Objects effectList;

    void Fields(Archive& a)
    {
        a("anim", anim)("animClip", animClip)("DoorWayObj", DoorWayObj)("effectList", effectList);
    }
};

struct OpenDoorExecuter : SceneObjectExecuter {
    bool isOnce = false;
    float delayTime = 0;
    std::vector<DoorInfo> doorInfos;

    void Fields(Archive& a) override { a("isOnce", isOnce)("delayTime", delayTime)("doorInfos", doorInfos); }
    void OnStart() override
    {
        for (const DoorInfo& door : doorInfos) door.DoorWayObj->SetActive(false);
    }
    void OnTriggerEnterExecute() override
    {
        Log(engine::Level::Info, "触发了{0}", Object().Name());
        if (!isEnabled) return;
        isEnabled = !isOnce;
        m_Scope.After(delayTime, [this] {
            for (const DoorInfo& door : doorInfos) {
                door.DoorWayObj->SetActive(true);
                PlayClip(door.anim, door.animClip);
                ShowAll(door.effectList, true);
            }
        });
    }
};

struct PlayAnimator : SceneObjectExecuter {
    Tied<engine::Animator> Animator;
    std::string ClipName;

    void Fields(Archive& a) override { a("Animator", Animator)("ClipName", ClipName); }
    void OnTriggerEnterExecute() override { PlayClip(Animator, ClipName); }
};

struct OpenBridgeExecuter : SceneObjectExecuter {
    Objects BridgeObjArray;
    bool isOnce = false;

    void Fields(Archive& a) override { a("BridgeObjArray", BridgeObjArray)("isOnce", isOnce); }
    void OnStart() override { ShowAll(BridgeObjArray, false); }
    void OnTriggerEnterExecute() override
    {
        if (!isEnabled) return;
        isEnabled = !isOnce;
        ShowAll(BridgeObjArray, true);
    }
};

// ---- Switches: have isTriggerActive as their state while a hero is inside the trigger, else the opposite

void Turn(SceneObject& object, bool isOn) { object.SetActive(isOn); }
void Turn(Component& behaviour, bool isOn) { behaviour.SetEnabled(isOn); }
void Turn(Body& body, bool isOn) { body.SetFree(isOn); }

template <class T>
struct Switch : SceneObjectExecuter {
    std::vector<Tied<T>> All;
    bool isTriggerActive = false;

    void Fields(Archive& a) override { a("isTriggerActive", isTriggerActive); }
    void OnStart() override { Set(!isTriggerActive); }
    void OnTriggerEnterExecute() override { Set(isTriggerActive); }
    void OnTriggerExitExecute() override { Set(!isTriggerActive); }
    void Set(bool isOn)
    {
        for (const auto& one : All) {
            if (one) Turn(*one, isOn);
        }
    }
};

template <class T>
struct SwitchOne : Switch<T> {
    SwitchOne() { this->All.resize(1); }
    void Fields(Archive& a) override
    {
        Switch<T>::Fields(a);
        a("target", this->All[0]);
    }
};

template <class T>
struct SwitchGroup : Switch<T> {
    void Fields(Archive& a) override
    {
        Switch<T>::Fields(a);
        a("targets", this->All);
    }
};

using MonoActiveExecuter = SwitchOne<Component>; // of an object the first one
using MonoGroupActiveExecuter = SwitchGroup<Component>;
using GameObjectGroupActiveExecuter = SwitchGroup<SceneObject>;

struct RigidbodyActiveExecuter : Switch<Body> {
    void Fields(Archive& a) override
    {
        Switch::Fields(a);
        a("m_Rigibodys", All);
    }
    void OnTriggerExitExecute() override {}
};

struct Nothing : SceneObjectExecuter { // scenes may name them
    int GroupID = 0;

    void Fields(Archive& a) override { a("GroupID", GroupID); }
    void OnTriggerEnterExecute() override { isEnabled = false; }
};

}

void RegisterUnusedExecuters(engine::Registry<Component>& components)
{
    components.Add<OpenBridgeExecuter, OpenDoorExecuter, OverTurnExecuter, PlayAnimator, RigidbodyActiveExecuter>();
    components.Add<GameObjectGroupActiveExecuter>("GameObjectGroupActiveExecuter");
    components.Add<MonoActiveExecuter>("MonoActiveExecuter");
    components.Add<MonoGroupActiveExecuter>("MonoGroupActiveExecuter");
    components.Add<Nothing>("GuideExecuter");
    components.Add<Nothing>("RoleActiveExecuter");
}

}
