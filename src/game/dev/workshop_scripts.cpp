#include "game/dev/workshop_scripts.h"

#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/base/registry.h"
#include "engine/draw/camera.h"
#include "engine/draw/drawing.h"
#include "engine/gui/gui.h"
#include "engine/input/input.h"
#include "engine/world/physics.h"
#include "engine/world/world.h"
#include "game/battle/combat/damage_control.h"
#include "game/battle/control/battle_manager.h"
#include "game/core/common_utility.h"
#include "game/core/sounds.h"
#include "game/dev/tal_manager_script.h"
#include "game/dev/test_scripts.h"

#include <array>
#include <malloc.h>

namespace game {

using engine::Camera;
using engine::KeyCode;
using engine::SceneObject;

void RegisterWorkshop(engine::Registry<engine::Component>& components)
{
    components.Add<ClickDamageTest, EnemyTest, Fps_Display, HalfToneTest, ImageSheenTest, ImageTest, MUIToggleTest,
                   PlayerControlTest, RingBuffModeTest, ShotTest, SunLitTest, Testc, TestAnimation, TestDirection,
                   TestMotion, TestParticalSystemFadeOut, TestProfile, TestQuality, TestSound, TestUIRecast,
                   TalManagerScript, UnitManager>();
}

static std::optional<engine::RayHit> RayCastPointer()
{
    const Camera* camera = Camera::Main();
    if (!camera) return {};
    const auto [origin, direction] = camera->RayAt(The<engine::Input>().PointerPosition());
    return The<engine::Physics>().RayCast(origin, direction, 1000, engine::AllLayers);
}

static bool WasKeyPressed(KeyCode key) { return The<engine::Input>().WasKeyPressed(key); }

// ---- Reacting to the pointer

void ClickDamageTest::OnFrame(float)
{
    if (!The<engine::Input>().WasPointerPressed()) return;
    const auto hit = RayCastPointer();
    auto* obstacle = hit ? hit->Collider->Object().Get<DamageControl>() : nullptr;
    if (!obstacle) return;
    damageObj = &obstacle->Object();
    obstacle->BeInjure(20);
    m_Scope.Run([mesh = Ref(damageObj->FindInChildren<engine::MeshRenderer>())]() -> Routine {
        for (int brightness = 10; brightness > 0; --brightness) {
            co_await NextFrame{};
            if (mesh) mesh->Override("_Glow", float(brightness));
        }
    });
}

void RingBuffModeTest::OnFrame(float)
{
    if (!The<engine::Input>().WasPointerPressed() || !particle) return;
    const auto hit = RayCastPointer();
    if (!hit || hit->Collider->Object().Tag() != Name("Player")) return;
    particle->Object().SetPosition(hit->Collider->Object().Position());
    particle->Play();
}

void RingBuffModeTest::MulPlay(engine::ParticleSystem& ps, Vec3 position)
{
    SceneObject& copy = The<engine::World>().Make(ps.Object().Name());
    copy.SetPosition(position);
    auto& particles = copy.Add<engine::ParticleSystem>();
    particles.Settings() = ps.Settings();
    particles.Play();
}

void ShotTest::OnStart()
{
    if (anim) anim->Set("IsAttack", 1);
}

void ShotTest::OnFrame(float)
{
    const auto& input = The<engine::Input>();
    if (!input.WasPointerPressed() && !input.WasPointerReleased()) return;
    if (line) line->SetPoint(0, Object().Position());
    if (line) line->SetPoint(1, input.WasPointerPressed() && hitTarget ? hitTarget->Position() : Vec3{});
    if (!input.WasPointerPressed()) return;
    for (const auto& particles : {ps, hit}) {
        if (particles) particles->Play();
    }
}

void ImageTest::OnEnable()
{
    _render = &Object().Need<engine::Renderer>();
    for (size_t i = 0; i < 2; ++i) {
        if (!m_Names[i].empty()) m_Maps[i] = The<engine::Assets>().Load<engine::Texture>(m_Names[i]);
    }
}

void ImageTest::OnFrame(float)
{
    const bool isHeld = The<engine::Input>().IsPointerHeld();
    const auto map = std::make_shared<engine::Asset<engine::Texture>>(m_Maps[isHeld]);
    if (*map) _render->Override("_MainTex", engine::TextureRef(map, const_cast<engine::Texture*>(map->Get())));
    _render->Override("_MainColor", isHeld ? Color{1, 0, 0, 1} : Color{1, 1, 1, 1});
}

// ---- Values of materials

void HalfToneTest::OnFrame(float)
{
    if (_mat) _mat->OwnMaterial().Set(Name(m_Value), halfTone);
}

void ImageSheenTest::OnFrame(float)
{
    if (!image || !lightForward) return;
    const Vec3 direction = lightForward->Forward();
    image->OwnMaterial().Set(Name(m_Value), Vec4{direction.X, direction.Y, direction.Z, 0});
}

// ---- Animation, particles, light, sound

void TestAnimation::OnFrame(float)
{
    if (WasKeyPressed(KeyCode::F)) m_Animator->Play("Skill_3");
    if (WasKeyPressed(KeyCode::G)) m_Animator->CrossFade("Skill_3_1", 0.2f);
    if (WasKeyPressed(KeyCode::H)) m_Animator->CrossFade("Skill_3_2", 0.2f);
}

void TestParticalSystemFadeOut::OnStart()
{
    m_ParticleSystemList = Object().FindAllInChildren<engine::ParticleSystem>(engine::Inactive::Include);
}

void TestParticalSystemFadeOut::OnFrame(float)
{
    if (WasKeyPressed(KeyCode::P) && m_ParticleSystem) {
        m_ParticleSystem->Play();
        m_IsStopping = false;
    }
    if (!WasKeyPressed(KeyCode::S) || m_ParticleSystemList.empty()) return;
    Log(engine::Level::Info, "停止粒子！");
    m_IsStopping = true;
    constexpr Color white{1, 1, 1, 1}, black{0, 0, 0, 1};
    for (engine::ParticleSystem* one : m_ParticleSystemList) one->Settings().Colors = {white, black, black, black};
    if (m_ParticleSystem) m_ParticleSystem->Stop();
}

void TestSound::OnStart() { The<engine::World>().KeepAfterUnload(Object()); }

void TestSound::OnFrame(float)
{
    if (WasKeyPressed(KeyCode::A)) StartSolo(testGroup, 0);
    if (WasKeyPressed(KeyCode::D)) StopSolo(testGroup, 1);
}

void SunLitTest::OnEnable()
{
    const Vec3 angles = EulerAngles(Object().LocalRotation());
    Log(engine::Level::Info, "({0}, {1}, {2})", angles.X, angles.Y, angles.Z);
}

void TestDirection::OnStart()
{
    std::array<engine::Collider*, 10> found;
    const Vec3 here = Object().Position();
    const int count = The<engine::Physics>().FindInSphere(here, 10, engine::Layers("Enemy", "Elite", "Boss"), found,
                                                          engine::ColliderFilter::Solid);
    for (int i = 0; i < count; ++i) {
        const SceneObject& other = found[size_t(i)]->Object();
        if (Distance(other.Position(), here) > 10) continue;
        const float angle = CommonUtility::AngleSigned(Object().Forward(), other.Position() - here, engine::Up);
        Log(engine::Level::Info, "{0} angle = {1}", other.Name(), angle);
    }
}

void TestMotion::OnFrame(float elapsed)
{
    if (target) Object().SetPosition(Lerp(Object().Position(), target->Position(), std::min(2 * elapsed, 1.f)));
}

// ---- Walking to the pointer

void Testc::OnStart()
{
    mainagent = The<engine::World>().Find("Agent");
    navMesh = &Object().Need<engine::NavAgent>();
}

void Testc::OnFrame(float)
{
    if (IsFollow) return Follow();
    if (!The<engine::Input>().IsPointerHeld()) return;
    const auto hit = RayCastPointer();
    if (!hit) return;
    Log(engine::Level::Info, "({0}, {1}, {2})", hit->Point.X, hit->Point.Y, hit->Point.Z);
    navMesh->SetDestination(hit->Point);
}

void Testc::Follow()
{
    if (!mainagent || Distance(mainagent->Position(), Object().Position()) < StopDis) return;
    const Vec3 right = mainagent->Right(), ahead = mainagent->Forward();
    const Vec3 beside[] = {{}, right, right * -1, ahead * -1, ahead};
    const size_t side = Index > 0 && Index < 5 ? size_t(Index) : 0;
    navMesh->SetDestination(OnMeshNear(mainagent->Position() + beside[side] * 3));
}

// Returns `goal` if it is walkable, else a walkable place near the leader, searched in growing circles.
Vec3 Testc::OnMeshNear(Vec3 goal) const
{
    auto& navigation = The<engine::Navigation>();
    if (navigation.Nearest(goal, 0.01f)) return goal;
    for (int tries = 0; tries <= 30; ++tries) {
        const Vec2 offset = The<engine::VisualRandom>().InCircle() * (0.1f * float(tries + 1));
        const auto found = navigation.Nearest(mainagent->Position() + Vec3{offset.X, 0, offset.Y}, 1);
        if (!found) continue;
        Log(engine::Level::Info, "校准起始点:({0}, {1}, {2}),校准次数:{3}", found->X, found->Y, found->Z, tries);
        return *found;
    }
    return goal;
}

// ---- Overlays

engine::Widget& Overlay::Show(const char* part)
{
    constexpr int AboveEverything = 1000000;
    engine::Widget& widget = The<engine::Gui>().Make(std::string("Developer/") + part);
    widget.SetOrder(AboveEverything);
    widget.SetVisible(true);
    m_Scope.AtEnd([shown = Ref(&widget)] {
        if (shown) shown->Remove();
    });
    return widget;
}

void Fps_Display::OnEnable()
{
    m_Label = &Show("Fps").At("words");
    m_LastUpdateShowTime = The<engine::Clock>().WallTime();
}

void Fps_Display::OnFrame(float)
{
    constexpr double m_UpdateShowDeltaTime = 0.1;
    if (!The<BattleManager>().IsBattleFinish()) return SetEnabled(false); // hide the frame rate in battles
    if (!bOpenFPSDisplay) return;
    ++m_FrameUpdate;
    const double now = The<engine::Clock>().WallTime(), passed = now - m_LastUpdateShowTime;
    if (passed < m_UpdateShowDeltaTime) return;
    m_Label->SetText(Format("FPS：{0}", float(m_FrameUpdate / passed)));
    m_FrameUpdate = 0;
    m_LastUpdateShowTime = now;
}

void TestProfile::OnFrame(float)
{
    const auto memory = mallinfo2();
    m_Label->SetText("当前资源已使用内存:" + SizeText(memory.uordblks + memory.hblkhd) +
                     "\n应用已占用内存:" + SizeText(memory.arena + memory.hblkhd));
}

std::string TestProfile::SizeText(size_t bytes)
{
    if (bytes < 1024) return Format("{0} B", bytes);
    double size = double(bytes);
    const char* const units[] = {"KB", "MB", "GB", "TB", "PB", "EB"};
    size_t unit = 0;
    for (size /= 1024; size >= 1024 && unit + 1 < std::size(units); size /= 1024) ++unit;
    return Format("{0:0.00} {1}", size, units[unit]);
}

void TestQuality::OnEnable()
{
    engine::Widget& buttons = Show("Quality");
    for (int level = 1; level <= 6; ++level) {
        buttons.At("Level" + std::to_string(level)).OnClick([level] {
            The<engine::Drawing>().SetResolutionScale(float(level) / 6);
            The<engine::Drawing>().SetSampleCount(level < 3 ? 0 : 4);
            The<engine::Shaders>().SetDetail(level < 3 ? 201 : 301);
        });
    }
}

void TestUIRecast::OnFrame(float)
{
    if (!The<engine::Input>().WasPointerPressed()) return;
    const engine::Widget* hit = The<engine::Gui>().WidgetAt(The<engine::Input>().PointerPosition());
    for (; hit; hit = hit->Parent()) Log(engine::Level::Info, "raycastResult:{0}", hit->Name());
}

void MUIToggleTest::OnEnable()
{
    engine::Widget& all = Show("Switches");
    _toggle = &all.At("toggle");
    selectBoxRect = &all.At("selectBox");
}

void MUIToggleTest::OnFrame(float)
{
    const bool isOn = _toggle->IsSelected();
    _toggle->At("target").SetVisible(!isOn);
    selectBoxRect->SetVisible(isOn);
    if (canvasAnim) canvasAnim->Set("isOn", isOn);
    if (!isOn) {
        isStoped = false;
        return;
    }
    selectBoxRect->SetMiddle({_toggle->X() + _toggle->Width() / 2, _toggle->Y() + _toggle->Height() / 2});
    if (std::exchange(isStoped, true)) return;
    _toggle->Play("Btn_Share");
    selectBoxRect->Play("SelectOn");
}

}
