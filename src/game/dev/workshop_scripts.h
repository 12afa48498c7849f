#pragma once
#include "engine/base/assets.h"
#include "engine/draw/renderer.h"
#include "engine/gui/widget.h"
#include "engine/motion/animator.h"
#include "engine/motion/particles.h"
#include "engine/world/navigation.h"
#include "engine/world/template.h"
#include "game/core/engine_names.h"

namespace engine {
template <class Base>
class Registry;
}

// Components for testing effects, input, animation, sound and light in the scene Workshop: ./run scene Workshop. No
// game code uses them.
namespace game {

void RegisterWorkshop(engine::Registry<engine::Component>& components);

// ---- Reacting to the pointer

class ClickDamageTest : public engine::Component { // a click on a breakable object deals 20 damage and makes it flash
public:
    void OnFrame(float) override;

private:
    Ref<engine::SceneObject> damageObj;
};

// A click on an object with the tag "Player" plays particles there.
class RingBuffModeTest : public engine::Component {
public:
    void Fields(Archive& a) override { a("particle", particle); }
    void OnFrame(float) override;
    static void MulPlay(engine::ParticleSystem& ps, Vec3 position); // plays a copy of the effect `ps` at the position

private:
    engine::PathRef<engine::ParticleSystem> particle;
};

class ShotTest : public engine::Component { // fires at its target while the pointer is pressed
public:
    void Fields(Archive& a) override { a("line", line)("ps", ps)("hit", hit)("anim", anim)("hitTarget", hitTarget); }
    void OnStart() override;
    void OnFrame(float) override;

private:
    engine::PathRef<engine::Line> line;
    engine::PathRef<engine::ParticleSystem> ps, hit;
    engine::PathRef<engine::Animator> anim;
    engine::PathRef<engine::SceneObject> hitTarget;
};

class ImageTest : public engine::Component { // shows another picture in red while the pointer is pressed
public:
    void Fields(Archive& a) override { a("currMap", m_Names[0])("nextMap", m_Names[1]); }
    void OnEnable() override;
    void OnFrame(float) override;

private:
    std::string m_Names[2];
    engine::Asset<engine::Texture> m_Maps[2]; // picture shown while the pointer is released; while it is pressed
    engine::Renderer* _render = nullptr;
};

// ---- Values of materials. `value`: name of the shader value to write

class HalfToneTest : public engine::Component { // writes a fixed value to the material
public:
    void Fields(Archive& a) override { a("halfTone", halfTone)("_mat", _mat)("value", m_Value); }
    void OnFrame(float) override;

private:
    float halfTone = 0;
    engine::PathRef<engine::Renderer> _mat;
    std::string m_Value = "_Num";
};

class ImageSheenTest : public engine::Component { // writes the direction of a lamp to the material
public:
    void Fields(Archive& a) override { a("image", image)("lightForward", lightForward)("value", m_Value); }
    void OnFrame(float) override;

private:
    engine::PathRef<engine::Renderer> image;
    engine::PathRef<engine::SceneObject> lightForward;
    std::string m_Value = "_CustomLightB";
};

// ---- Animation, particles, light, sound

class TestAnimation : public engine::Component { // key F plays Skill_3; G fades to Skill_3_1, H to Skill_3_2
public:
    void OnStart() override { m_Animator = &Object().Need<engine::Animator>(); }
    void OnFrame(float) override;

private:
    engine::Animator* m_Animator = nullptr;
};

class TestParticalSystemFadeOut : public engine::Component { // key P plays particles; S fades them out within 0.3 s
public:
    void Fields(Archive& a) override { a("m_ParticleSystem", m_ParticleSystem); }
    void OnStart() override;
    void OnFrame(float) override;

private:
    engine::PathRef<engine::ParticleSystem> m_ParticleSystem;
    std::vector<engine::ParticleSystem*> m_ParticleSystemList; // particle systems of the child objects
    bool m_IsStopping = false;
};

// Key A mutes all sound groups except testGroup, key D restores them; in every scene.
class TestSound : public engine::Component {
public:
    void Fields(Archive& a) override { a("testGroup", testGroup); }
    void OnStart() override;
    void OnFrame(float) override;

private:
    std::string testGroup;
};

class SunLitTest : public engine::Component { // logs the rotation of its object
public:
    void OnEnable() override;
};

class TestDirection : public engine::Component { // logs the angle to each enemy within 10 m
public:
    void OnStart() override;
};

class TestMotion : public engine::Component { // moves its object smoothly to a target
public:
    void Fields(Archive& a) override { a("target", target); }
    void OnFrame(float elapsed) override;

private:
    engine::PathRef<engine::SceneObject> target;
};

class Testc : public engine::Component { // walks to the point under the pressed pointer or follows the object "Agent"
public:
    void Fields(Archive& a) override { a("StopDis", StopDis)("IsFollow", IsFollow)("Index", Index); }
    void OnStart() override;
    void OnFrame(float) override;

private:
    void Follow();
    Vec3 OnMeshNear(Vec3 goal) const;

    float StopDis = 3;
    bool IsFollow = false;
    int Index = 1; // where this object follows "Agent"; 1: to its right, 2: left, 3: behind, 4: ahead
    engine::NavAgent* navMesh = nullptr;
    Ref<engine::SceneObject> mainagent;
};

// ---- Overlays: parts of the package "Developer", above all forms

class Overlay : public engine::Component { // visible while its object is active
protected:
    engine::Widget& Show(const char* part);
};

class Fps_Display : public Overlay { // shows the frames per second
public:
    void Fields(Archive& a) override { a("bOpenFPSDisplay", bOpenFPSDisplay); }
    void OnEnable() override;
    void OnFrame(float) override;

private:
    bool bOpenFPSDisplay = true; // true: updates the shown frame rate; false: keeps showing the last one
    double m_LastUpdateShowTime = 0;
    int m_FrameUpdate = 0;
    Ref<engine::Widget> m_Label;
};

class TestProfile : public Overlay { // shows the memory use; activate its object to see it
public:
    void OnStart() override { Object().SetActive(false); }
    void OnEnable() override { m_Label = &Show("Profile").At("words"); }
    void OnFrame(float) override;
    static std::string SizeText(size_t bytes); // returns a size such as "1.50 MB"

private:
    Ref<engine::Widget> m_Label;
};

class TestQuality : public Overlay { // shows six buttons, from low to high quality
public:
    void OnEnable() override;
};

class TestUIRecast : public engine::Component { // logs the widgets under a touch
public:
    void OnFrame(float) override;
};

class MUIToggleTest : public Overlay { // shows a switch; all switches share the box that marks the selected one
public:
    void Fields(Archive& a) override { a("canvasAnim", canvasAnim); }
    void OnEnable() override;
    void OnFrame(float) override;

private:
    engine::PathRef<engine::Animator> canvasAnim; // animator that receives the parameter "isOn"
    Ref<engine::Widget> _toggle, selectBoxRect;
    bool isStoped = false; // true: the selection box has played its animation
};

}
