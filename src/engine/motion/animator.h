#pragma once
#include "engine/base/assets.h"
#include "engine/base/lists.h"
#include "engine/motion/controller.h"
#include "engine/world/object.h"

namespace engine {

using Clip = ClipData;

// Base class of animated objects. Animate is called in each step, after the tweens.
class Animated {
public:
    virtual void Animate(float elapsed) = 0;
    virtual bool IsManual() const { return false; }

protected:
    ~Animated() = default;

private:
    int m_ListIndex = -1; // index of this object in Animators
    friend class Animators;
};

// Plays the animation clips of a model. Each clip is a state with the same name; a controller adds blended states and
// transitions. Unknown clips are not played and unknown parameters read 0; both are logged once. Works in the same
// way without a display.
class Animator : public Component, private Animated {
public:
    void Set(engine::Name parameter, float value); // also for bool and int parameters
    float Value(engine::Name parameter) const;
    void Trigger(engine::Name parameter); // sets a trigger, which stays set until a transition uses it
    void ResetTrigger(engine::Name parameter);

    void Play(engine::Name state, int layer = 0, float from = 0); // from: start position in the clip, 0–1
    void CrossFade(engine::Name state, float seconds, int layer = 0);
    engine::Name State(int layer = 0) const; // the state that plays or fades in
    float Progress(int layer = 0) const;     // position in the state, 0–1; 1: it has just ended
    float Length(engine::Name clip) const;   // seconds; 0: unknown clip
    std::span<const Clip> Clips() const;

    // Adds an event to a clip at `progress`, 0–1, for this animator only and until its model changes. Text empty:
    // passes the clip's name. Does nothing if the clip is unknown or already has the same event.
    void AddAnimationEvent(const std::string& clip, const std::string& operation, float progress, int intValue = 0,
                           float floatValue = 0, const std::string& text = {}, Ref<SceneObject> object = {});
    void CleanAllEvent(); // removes the events of all clips of this animator

    void SetSpeed(float speed) { m_Speed = speed; } // playback speed; 0: keeps the current pose
    float Speed() const { return m_Speed; }
    void SetLayerWeight(int layer, float weight);
    void SetManual(bool isOn) { m_IsManual = isOn; } // true: the animator only moves when the caller calls Animate
    void Animate(float elapsed) override;

    void SetModel(const std::string& name); // name: "Role1001"; keeps parameters and objects on the bones
    const ModelData* Model() const { return m_Model.Get(); }
    const Asset<ModelData>& ModelAsset() const { return m_Model; }
    std::span<const Matrix> SkinMatrices() const { return m_SkinMatrices; } // one matrix per bone, for drawing

    void Fields(Archive& a) override;
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnReset() override;

private:
    bool IsManual() const override { return m_IsManual; }
    struct BlendedClip {
        int Clip;
        float X, Y, Weight;
    };
    struct Playing {
        engine::Name Name;
        const Controller::State* State = nullptr; // null: a clip that the controller does not mention
        PooledVector<BlendedClip> Clips;
        float Phase = 0; // position in the clip, 0–1; the same in all blended clips
        bool IsAtEnd = false, IsFirstStep = true;
    };
    struct Layer {
        const Controller::Layer* Rules = nullptr;
        std::vector<bool> Bones; // bones that the layer moves; empty: all
        Playing Current, Previous;
        float FadeRemaining = 0, FadeSeconds = 0, Weight = 1;
    };
    struct BoneAttachment { // an object that follows a bone
        int Bone;
        Ref<SceneObject> Object;
        Matrix Offset;
        Quat Rotation;
    };
    SceneObject* AttachmentOf(int bone) const; // null: no object follows the bone
    void Advance(Layer& layer, float elapsed);
    void CalculateWeights(Playing& playing) const;
    void StartTransition(Layer& layer);
    void CallEvents(int clip, float from, float to);
    void Call(const ClipEvent& event);
    bool Start(engine::Name state, int layer, float from, float fade);
    bool Find(engine::Name state, const Layer& layer, Playing& found) const;
    void MakePose();
    void MixIn(const Playing& playing, Pose& pose);
    void Reset();
    void Prepare();
    Controller::Parameter* Parameter(engine::Name name);

    std::string m_ModelName, m_ControllerName;
    Asset<ModelData> m_Model;
    Asset<Controller> m_Controller;
    std::vector<engine::Name> m_ClipNames;
    using EventLists = std::vector<std::vector<ClipEvent>>; // by index of the clip
    std::shared_ptr<const EventLists> m_Events;             // null: the events of the model
    std::vector<Controller::Parameter> m_Parameters;
    std::vector<Layer> m_Layers;
    std::vector<BoneAttachment> m_Attachments;
    Pose m_Pose, m_Other, m_Blend, m_ModelPose;
    std::vector<Matrix> m_SkinMatrices;
    float m_Speed = 1;
    bool m_IsManual = false;
};

// All active animated objects, in the order in which they became active.
class Animators {
public:
    void Step();
    void Add(Animated& one) { m_Live.Add(one); }
    void Remove(Animated& one) { m_Live.Remove(one); }

private:
    UnownedList<Animated, &Animated::m_ListIndex> m_Live;
};

}
