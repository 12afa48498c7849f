/*
 * Runs effects when something enters a trigger: doors and bridges appear, clips play, bodies start
 * to fall and enemies are marked as overturned. Fields ties an executer's settings to fixed names
 * in the archive. The door and bridge executers hide their objects in OnStart and show them in
 * OnTriggerEnterExecute, where isEnabled decides whether they still react. RegisterUnusedExecuters
 * adds the types to the component registry, some of them under names that differ from the type's
 * own.
 */
#include "game/scene/executers.h"

#include "engine/base/registry.h"
#include "engine/base/text.h"
#include "engine/world/physics.h"
#include "game/battle/enemies/enemy.h"
#include "game/scene/scene_triggers.h"
#include "game/unused/register.h"

// Executers that triggers in scenes can run, although no scene uses them yet.
namespace game {

using engine::Animator;
using engine::Body;
using engine::Component;
using engine::PathRef;
using engine::SceneObject;

namespace {

struct OverTurnExecuter : Component { // an object that enemies may knock over by touching it
    void OnEnter(engine::Collider& other) override
    {
        // Colliders whose object has no Enemy component are ignored.
        if (auto* enemy = other.Object().Get<Enemy>()) enemy->IsOverturn = true;
    }
};

struct DoorInfo {
    PathRef<Animator> anim;
    std::string animClip;
    PathRef<SceneObject> DoorWayObj; // the passage that this door opens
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
        // Passages start inactive even if the scene has them active, so a door looks closed until
        // its trigger is entered.
        for (const DoorInfo& door : doorInfos) door.DoorWayObj->SetActive(false);
    }
    void OnTriggerEnterExecute() override
    {
        Log(engine::Level::Info, "触发了{0}", Object().Name());
        if (!isEnabled) return;
        // Set before the delay starts, so that with isOnce a second entry during the delay is
        // already rejected by the check above. With isOnce false and a delay of 2 seconds, entries
        // at 0 s and 1 s open the doors at 2 s and again at 3 s.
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
    PathRef<engine::Animator> Animator;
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

// ---- Switches

template <class T, void (T::*SetState)(bool)>
struct SwitchGroupExecuter : SwitchExecuter<T, SetState> {
    void Fields(Archive& a) override
    {
        SwitchExecuter<T, SetState>::Fields(a);
        // The prefix this-> is needed because m_Targets belongs to a base class that depends on
        // the template parameters; the plain name would not compile.
        a("targets", this->m_Targets);
    }
};

// Lets bodies fall. Does not stop them when the hero leaves the trigger.
struct RigidbodyActiveExecuter : SwitchExecuter<Body, &Body::SetDynamic> {
    void Fields(Archive& a) override
    {
        SwitchExecuter::Fields(a);
        // The spelling of this name is part of the data format: data stored under it is no longer
        // found if it changes.
        a("m_Rigibodys", m_Targets);
    }
    void OnTriggerExitExecute() override {}
};

struct Nothing : SceneObjectExecuter { // has no effect; scenes can contain such executers
    int GroupID = 0;

    void Fields(Archive& a) override { a("GroupID", GroupID); }
    void OnTriggerEnterExecute() override { isEnabled = false; }
};

}

void RegisterUnusedExecuters(engine::Registry<Component>& components)
{
    components.Add<OpenBridgeExecuter, OpenDoorExecuter, OverTurnExecuter, PlayAnimator, RigidbodyActiveExecuter>();
    // Names are passed explicitly from here on because one template or type serves several
    // entries. The member function in the template argument decides what is switched: SetActive
    // for objects, SetEnabled for components.
    components.Add<SwitchGroupExecuter<SceneObject, &SceneObject::SetActive>>("GameObjectGroupActiveExecuter");
    components.Add<SwitchOneExecuter<Component, &Component::SetEnabled>>("MonoActiveExecuter");
    components.Add<SwitchGroupExecuter<Component, &Component::SetEnabled>>("MonoGroupActiveExecuter");
    components.Add<Nothing>("GuideExecuter");
    components.Add<Nothing>("RoleActiveExecuter");
}

}
