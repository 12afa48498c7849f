/*
 * Carries out what triggers in battle scenes do when a hero enters or leaves, such as spawning
 * enemies, playing sounds or swapping objects. Each action is a component that lists its settings
 * in Fields and does its work in OnTriggerEnterExecute; some also act on start or on leaving.
 * Spawning, clearing and the direction arrow only fire events and leave the work to the receivers.
 * Actions that must run once use a flag that std::exchange reads and changes in one step.
 */
#include "game/scene/executers.h"

#include "engine/base/assets.h"
#include "engine/base/registry.h"
#include "engine/motion/animator.h"
#include "engine/motion/particles.h"
#include "engine/motion/timeline.h"
#include "engine/sound/sounds.h"
#include "engine/world/template.h"
#include "engine/world/world.h"
#include "game/battle/enemies/enemy.h"
#include "game/battle/enemies/enemy_events.h"
#include "game/battle/population/monster_born_info.h"
#include "game/battle/population/role_events.h"
#include "game/core/asset_names.h"
#include "game/core/sounds.h"
#include "game/scene/scene_triggers.h"
#include "game/scene/style_scenes_setting.h"

namespace game {

using engine::Animator;
using engine::Component;
using engine::PathRef;
using engine::SceneObject;

// Empty references are skipped, so a list may contain objects that are not set.
void ShowAll(const Objects& objects, bool isShown)
{
    for (const auto& one : objects) {
        if (one) one->SetActive(isShown);
    }
}

// Does nothing without an animator or with an empty clip name, so both settings are optional.
void PlayClip(const PathRef<Animator>& animator, const std::string& clip)
{
    if (animator && !clip.empty()) animator->Play(engine::Name(clip));
}

namespace {

// ---- Enemies

struct AddMonsterExecuter : SceneObjectExecuter { // spawns enemies one after another; works only once
    std::vector<MonsterBornInfo> m_born_Info;
    // The trigger does nothing in the first m_DelayTime seconds of the scene. 10 or more: the trigger works at once.
    float m_DelayTime = 0;
    // The first flag opens the trigger after the delay; the second closes it for good after the
    // first spawn.
    bool m_IsCanTrigger = false, m_IsLoad = false;

    void Fields(Archive& a) override { a("m_born_Info", m_born_Info)("m_DelayTime", m_DelayTime); }
    void OnStart() override
    {
        // A delay of 4 waits 4 seconds; a delay of 12 is turned into 0.
        m_Scope.After(m_DelayTime >= 10 ? 0 : m_DelayTime, [this] { m_IsCanTrigger = true; });
    }
    void OnTriggerEnterExecute() override
    {
        // The order matters: m_IsLoad is set only when the other two checks have passed, so a hero
        // who enters during the delay does not use up the trigger.
        if (!m_IsCanTrigger || m_born_Info.empty() || std::exchange(m_IsLoad, true)) return;
        BattleEnemyTriggerCreateRequestEventArgs request{Object().Name(), {}};
        for (const MonsterBornInfo& born : m_born_Info) request.BornInfoList.push_back(born.ToRelatedInfo(false));
        Fire(std::move(request));
    }
};

struct AddMonsterStackExecuter : SceneObjectExecuter { // spawns a standing group of enemies; works only once
    std::vector<MonsterBornInfo> m_BornInfoList;
    bool m_IsExecuted = false;

    void Fields(Archive& a) override { a("m_BornInfoList", m_BornInfoList); }
    void OnTriggerEnterExecute() override
    {
        if (std::exchange(m_IsExecuted, true)) return;
        BattleEnemyTriggerStackCreateRequestEventArgs request{Object().Name(), {}};
        // Passing true, where AddMonsterExecuter passes false, is the only difference in how the
        // two convert their spawn data.
        for (const MonsterBornInfo& born : m_BornInfoList) request.BornInfoList.push_back(born.ToRelatedInfo(true));
        Fire(std::move(request));
    }
};

struct ClearEnemyExecuter : SceneObjectExecuter {
    int clear_direction = 0; // kills the enemies in front of (0), behind (1), left (2) or right (3) of clear_point
    PathRef<SceneObject> clear_point;

    void Fields(Archive& a) override { a("clear_direction", clear_direction)("clear_point", clear_point); }
    void OnTriggerEnterExecute() override
    {
        using Request = BattleEnemyClearByDirectionRequestEventArgs;
        // Clearing isEnabled makes this work once. The position is read at this moment, so
        // clear_point must be set and may move before then.
        if (std::exchange(isEnabled, false)) Fire(Request{clear_point->Position(), clear_direction, Request::Die});
    }
};

// ---- Weather, sound and directions

struct ChangeStyleExecuter : SceneObjectExecuter {
    PathRef<StyleScenesSetting> setting;
    SceneStyle sceneStyle = SceneStyle::Daytime;
    bool isWeather = false;
    int weatherStyle = 0; // index in the scene's list of weathers, 0–2

    void Fields(Archive& a) override
    {
        a("setting", setting)("sceneStyle", sceneStyle)("isWeather", isWeather)("weatherStyle", weatherStyle);
    }
    void OnTriggerEnterExecute() override
    {
        if (!std::exchange(isEnabled, false)) return;
        setting->SetWeatherStart(isWeather);
        // The index starts at 0 but the level at 1: weatherStyle 0 to 2 becomes level 1 to 3.
        setting->SetWeatherLevel(weatherStyle + 1);
        setting->SetSceneStyle(sceneStyle);
    }
};

struct MoveDirectionExecuter : SceneObjectExecuter { // changes the target of the direction arrow on the ground
    PathRef<SceneObject> GuidDirPoint;

    void Fields(Archive& a) override { a("GuidDirPoint", GuidDirPoint); }
    void OnTriggerEnterExecute() override
    {
        // No flag is checked, so each entry sets the arrow again, even after another trigger has
        // changed its target.
        Fire(UIRoleMoveDirArgs{BattleRoleForwardTipsEnum::SET_DIR, nullptr, GuidDirPoint.Get()});
    }
};

struct PlaySoundExecuter : SceneObjectExecuter {
    int gameSoundId = 0;
    PathRef<SceneObject> targetTrans; // position of the sound; null: heard everywhere
    bool isOnce = false, isNeedStop = false;
    float m_FadeTime = 0.5f;
    // Identifies the sound started last, so that leaving the trigger stops exactly that one.
    int m_SoundSerialId = 0;

    void Fields(Archive& a) override
    {
        a("gameSoundId", gameSoundId)("targetTrans", targetTrans)("isOnce", isOnce)("isNeedStop", isNeedStop);
        a("m_FadeTime", m_FadeTime);
    }
    void OnTriggerEnterExecute() override
    {
        if (!isEnabled) return;
        isEnabled = !isOnce;
        m_SoundSerialId =
            targetTrans ? PlayEnvSound(gameSoundId, targetTrans->Position()) : PlayEnvSound(gameSoundId);
    }
    void OnTriggerExitExecute() override
    {
        if (isEnabled && isNeedStop) The<engine::Sounds>().Stop(m_SoundSerialId, m_FadeTime);
    }
};

// ---- Doors, bridges and breaking objects

struct ChangeShowExecuter : SceneObjectExecuter {
    PathRef<Animator> anim;
    std::string animClip;
    Objects effectList;
    bool isOnce = false;

    void Fields(Archive& a) override
    {
        a("anim", anim)("animClip", animClip)("effectList", effectList)("isOnce", isOnce);
    }
    void OnTriggerEnterExecute() override
    {
        if (!isEnabled) return;
        // Without isOnce, the clip is played again at each entry.
        isEnabled = !isOnce;
        PlayClip(anim, animClip);
        ShowAll(effectList, true);
    }
};

struct CGControlExecuter : SceneObjectExecuter { // plays a cutscene; works only once
    PathRef<engine::Timeline> playDirector;
    // True means already played, so a scene that stores true keeps the cutscene from starting.
    bool isOpen = false;

    void Fields(Archive& a) override { a("playDirector", playDirector)("isOpen", isOpen); }
    void OnTriggerEnterExecute() override
    {
        if (playDirector && !std::exchange(isOpen, true)) playDirector->Play();
    }
};

struct ChangeObjectShowExecuter : SceneObjectExecuter { // replaces the first group of objects by the second
    Objects StaticMeshRenderers, NotStaticMeshRenderers;

    void Fields(Archive& a) override
    {
        a("StaticMeshRenderers", StaticMeshRenderers)("NotStaticMeshRenderers", NotStaticMeshRenderers);
    }
    // Forces the starting state, first group shown and second hidden, whatever the scene has
    // stored.
    void OnStart() override { Change(false); }
    void OnTriggerEnterExecute() override { Change(true); }

private:
    void Change(bool isChanged)
    {
        ShowAll(StaticMeshRenderers, !isChanged);
        ShowAll(NotStaticMeshRenderers, isChanged);
    }
};

struct GlassBrokenDownExecuter : SceneObjectExecuter {
    PathRef<SceneObject> NormalGlass, BrokenGlass;

    void Fields(Archive& a) override { a("NormalGlass", NormalGlass)("BrokenGlass", BrokenGlass); }
    void OnTriggerEnterExecute() override
    {
        if (!std::exchange(isEnabled, false)) return;
        // Either object may be unset, since ShowAll skips empty references.
        ShowAll({NormalGlass}, false);
        ShowAll({BrokenGlass}, true);
    }
};

struct GameObjectBoomExecuter : SceneObjectExecuter {
    std::string BoomEffectPerfab; // name of an object in the folder Effects
    PathRef<SceneObject> BoomPoint, OldObject, NewObject;
    bool IsChange = false; // true: the trigger replaces OldObject by NewObject
    Ref<SceneObject> boom;

    void Fields(Archive& a) override
    {
        a("BoomEffectPerfab", BoomEffectPerfab)("BoomPoint", BoomPoint)("IsChange", IsChange);
        a("OldObject", OldObject)("NewObject", NewObject);
    }
    void OnCreate() override
    {
        // Loading happens on creation, so that the trigger only has to make the object. Without a
        // name m_Effect stays empty, and the trigger can still swap the two objects.
        if (!BoomEffectPerfab.empty())
            m_Effect = The<engine::Assets>().Load<engine::Template>(AssetUtility::GetEffectAsset(BoomEffectPerfab));
    }
    void OnStart() override { Change(false); }
    void OnTriggerEnterExecute() override
    {
        if (boom) return;
        if (m_Effect) boom = &The<engine::World>().Make(*m_Effect.Get());
        // The effect is moved before its particles play, so that they start at BoomPoint. Without
        // BoomPoint it stays where it was made and is not started here.
        if (boom && BoomPoint) {
            boom->SetPosition(BoomPoint->Position());
            if (auto* particles = boom->FindInChildren<engine::ParticleSystem>()) particles->Play();
        }
        Change(true);
    }

private:
    void Change(bool isChanged)
    {
        // The two objects are used only if IsChange is true, and then both must be set.
        if (!IsChange) return;
        OldObject->SetActive(!isChanged);
        NewObject->SetActive(isChanged);
    }
    engine::Asset<engine::Template> m_Effect;
};

// Shows or hides an object some seconds after a hero enters the trigger. If the hero leaves earlier, nothing changes.
struct GameObjectActiveExecuter : SwitchOneExecuter<SceneObject, &SceneObject::SetActive> {
    float delayTime = 0; // seconds before the object is shown or hidden

    void Fields(Archive& a) override
    {
        SwitchOneExecuter::Fields(a);
        a("delayTime", delayTime);
    }
    void OnTriggerEnterExecute() override
    {
        // Begin() drops a wait that is still running, so a new entry restarts the full delay: with
        // delayTime 3, entries at 0 and 2 seconds change the object at 5 seconds.
        m_Waiting.Begin();
        m_Waiting.After(delayTime, [this] { Set(m_IsTriggerActive); });
    }
    void OnTriggerExitExecute() override
    {
        // Ending the wait first keeps a late Set from overriding what the base class does on
        // leaving.
        m_Waiting.End();
        SwitchOneExecuter::OnTriggerExitExecute();
    }

private:
    Scope m_Waiting{m_Scope};
};
}

// The executers are hidden in the unnamed namespace, so other code can create them only through
// this registration; a new executer must be added to the list.
void RegisterExecuters(engine::Registry<Component>& components)
{
    components.Add<AddMonsterExecuter, AddMonsterStackExecuter, CGControlExecuter, ChangeObjectShowExecuter,
                   ChangeShowExecuter, ChangeStyleExecuter, ClearEnemyExecuter, GameObjectActiveExecuter,
                   GameObjectBoomExecuter, GlassBrokenDownExecuter, MoveDirectionExecuter, PlaySoundExecuter>();
}

}
