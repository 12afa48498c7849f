#include "game/battle/control/battle_phases.h"

#include "engine/app/forms.h"
#include "engine/app/settings.h"
#include "engine/app/texts.h"
#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/draw/camera.h"
#include "engine/draw/renderer.h"
#include "engine/motion/animator.h"
#include "engine/motion/timeline.h"
#include "engine/motion/tween.h"
#include "engine/trees/tree.h"
#include "engine/world/navigation.h"
#include "engine/world/world.h"
#include "game/battle/actors/role_base.h"
#include "game/battle/control/battle_events.h"
#include "game/battle/control/battle_manager.h"
#include "game/battle/enemies/actor_body.h"
#include "game/battle/enemies/enemy.h"
#include "game/battle/hud/battle_form_data.h"
#include "game/battle/hud/battle_ready_form.h"
#include "game/core/form_ids.h"
#include "game/core/guide_events.h"
#include "game/core/input_manager.h"
#include "game/core/loading_page.h"
#include "game/core/questions.h"
#include "game/core/scene_change.h"
#include "game/core/sounds.h"
#include "game/data/config/game_config.h"
#include "game/scene/vcam.h"
#include "game/sdk/reports.h"

namespace game {

using engine::Clock;

// Some look only whether there is such a key, so it is never written as false.
bool IsFirstTime(const std::string& key)
{
    auto& settings = The<engine::Settings>();
    if (key.empty() || settings.Has(key)) return false;
    settings.Set(key, true);
    settings.Save();
    return true;
}

void BattlePhaseBase::Through()
{
    const std::type_index next = It().PhaseAfter(typeid(*this));
    next == typeid(void) ? Next() : ChangeTo(next);
}

std::function<void()> BattlePhaseBase::Here(std::function<void()> call)
{
    const auto isHere = std::make_shared<bool>(true);
    m_Scope.AtEnd([isHere] { *isHere = false; });
    return [isHere, call = std::move(call)] {
        if (*isHere) call();
    };
}

void BattlePhaseBase::OpenOr(UIFormId form, std::any data, std::function<void()> otherwise)
{
    if (!The<engine::Forms>().Has(form)) return otherwise();
    m_Scope.When(The<engine::Forms>().Open(form, std::move(data)), [otherwise](const Loading& opened) {
        if (opened.IsFailed()) otherwise();
    });
}

// ---- Preload

void BattlePhasePreload::OnEnter()
{
    The<InputManager>().DisableInput();
    m_WaitTimer = 0;
    m_Gate.emplace("battle");
    It().Preload(*m_Gate);
}

void BattlePhasePreload::OnUpdate(float elapsed, float)
{
    constexpr float WaitTime = 1; // for what they bring along
    if (!m_Gate->IsOpen()) return;
    if (m_WaitTimer == 0) {
        if (It().BattleRoleGroup().GetAliveRoleCount() == 0)
            return It().LeadBack(engine::Text("text_battle_noheroes"));
        It().BattleRoleGroup().AllRoleActivate(false);
    }
    m_WaitTimer += elapsed;
    if (m_WaitTimer <= WaitTime) return;
    It().Loaded();
    Through();
}

namespace {
void ShowFriendRings(const IBattleRoleGroup& team, bool isShown) // not in films, nor in the last picture
{
    for (const RoleBase* hero : team.GetAllAliveRoles()) {
        if (engine::SceneObject* ring = hero->GetRoleAngleGameObj().Child("Friend")) ring->SetActive(isShown);
    }
}
}

// ---- Entrance

void BattlePhaseEntrance::OnEnter()
{
    m_IsEntranceComplete = false;
    const engine::SceneObject* films = The<engine::World>().Find("TimeLine"); // they are switched off
    const engine::SceneObject* place = films ? films->Child("Entrance") : nullptr;
    auto* film = place ? place->Get<engine::Timeline>() : nullptr;
    const EntranceFilm entrance = It().Entrance();
    if (!film || film->Duration() <= 0 || !(entrance.IsAlways || IsFirstTime(entrance.Key))) {
        CameraFollowMainRole();
        m_Scope.When(The<LoadingPageComponent>().CloseLoadingPage(0.4f), [this] { m_IsEntranceComplete = true; });
        return;
    }
    It().Scene().CameraFollow(nullptr);
    ShowFriendRings(It().BattleRoleGroup(), false);
    film->SetRealTime(true);
    film->WhenStopped(m_Scope, [this, film, entrance] {
        film->Object().SetActive(false);
        ShowFriendRings(It().BattleRoleGroup(), true);
        CameraFollowMainRole();
        m_Scope.Run([this, entrance] { return AfterFilm(entrance.DoesZoom); });
    });
    if (entrance.IsAroundTeam) film->Object().SetPosition(It().Scene().MainRolePoint());
    film->Object().SetActive(true);
    film->Play();
    The<LoadingPageComponent>().CloseLoadingPage(0.4f);
}

void BattlePhaseEntrance::CameraFollowMainRole()
{
    It().BattleRoleGroup().AllRoleActivate(true);
    It().Scene().SetCameraProperty();
    It().Scene().CameraFollowMainRole();
}

Routine BattlePhaseEntrance::AfterFilm(bool doesZoom)
{
    if (doesZoom) {
        It().Scene().ZoomCamera(m_Scope, 0, -5, engine::Ease::OutCubic);
        co_await RealSeconds{0.01f};
        It().Scene().ZoomCamera(m_Scope, 1, 5, engine::Ease::OutCubic);
        co_await RealSeconds{1};
    }
    m_IsEntranceComplete = true;
}

void BattlePhaseEntrance::OnUpdate(float, float)
{
    if (!m_IsEntranceComplete) return;
    It().Entered();
    Through();
}

// ---- Plots, and the way from part to part

void BattlePhasePrePlot::Show(const Plot& plot)
{
    m_IsPlotComplete = plot.Group == 0;
    if (m_IsPlotComplete) return;
    The<Clock>().Pause();
    const auto read = [this] {
        m_IsPlotComplete = true;
        It().PlotRead();
    };
    It().UI().ShowPlotGroup(m_Scope, plot.Group, read, plot.Speakers);
}

void BattlePhasePrePlot::OnUpdate(float, float)
{
    if (!m_IsPlotComplete) return;
    It().Scene().SetDefaultGuidePoint();
    Through();
}

void BattlePhasePartChange::OnEnter()
{
    The<Clock>().Pause(); // nobody falls behind the page
    The<InputManager>().DisableInput();
    m_Scope.Run([this] { return Travel(); });
}

Routine BattlePhasePartChange::Travel()
{
    co_await NextFrame{};
    if (It().IsBattleFinish()) { // the last hero had just fallen
        The<Clock>().Resume();
        co_return ChangeTo(typeid(BattlePhaseFinish));
    }
    co_await The<LoadingPageComponent>().ShowLoadingPage(Cover::Black);
    SceneChange change{.Close = {UIFormId::BattleForm}, .Load = It().NextPart()};
    It().EndPart();
    std::vector<std::string> failures;
    co_await ChangeScene(change, failures);
    if (!failures.empty()) co_return It().LeadBack(engine::Text("text_core_noscene"));
    Through();
}

// ---- Teaching and count-down. A form that does not open counts as done.

void BattlePhaseTeach::OnEnter()
{
    const Teaching teaching = It().Teaches();
    m_IsTeached = teaching.ShowMode == 0 || !The<engine::Forms>().Has(UIFormId::BattleTeachingForm) ||
                  (!teaching.Key.empty() && !IsFirstTime(teaching.Key));
    if (m_IsTeached) return;
    The<Clock>().Pause();
    const auto done = Here([this] {
        m_IsTeached = true;
        The<Clock>().Resume();
    });
    OpenOr(UIFormId::BattleTeachingForm, BattleTeachingFormData{teaching.ShowMode, done}, done);
}

void BattlePhaseTeach::OnUpdate(float, float)
{
    if (m_IsTeached) Through();
}

void BattlePhaseReady::OnEnter()
{
    m_IsReadyComplete = false;
    const BattleReadyForm::CallBack done = Here([this] {
        m_IsReadyComplete = true;
        The<Clock>().Resume();
        The<InputManager>().EnableInput();
        It().Ready();
    });
    OpenOr(UIFormId::BattleReadyForm, done, done);
}

void BattlePhaseReady::OnUpdate(float, float)
{
    if (m_IsReadyComplete) Through();
}

// ---- The first steps

void BattlePhaseGuide::OnEnter()
{
    m_HasGuide = IsGuideOn() && !IsGuideComplete(NewGuideId::PASS_1_1);
    if (!m_HasGuide) return;
    The<Clock>().Resume();
    The<InputManager>().EnableInput();
    if (IsGuideComplete(NewGuideId::SPECIAL_GUIDE_2)) return;
    Fire(ExecuteGuide{NewGuideId::SPECIAL_GUIDE_2});
    The<InputManager>().Stick().OnMoveStart(
        m_Scope, [] { Fire(CompleteGuide{NewGuideId::SPECIAL_GUIDE_2}); }); // also when its page did not open
}

void BattlePhaseGuide::OnUpdate(float, float)
{
    if (m_HasGuide && !IsGuideComplete(NewGuideId::SPECIAL_GUIDE_2)) return;
    if (m_HasGuide) Fire(ExecuteGuide{NewGuideId::PASS_1_1}); // it runs until the battle is won
    Through();
}

// ---- The fight

void BattlePhaseBattle::OnEnter()
{
    The<Clock>().Resume();
    The<InputManager>().EnableInput();
    Fire(BattleStartedResponseEventArgs{});
    const GameConfigInfo& config = GameConfig();
    const int wakes = It().Rules().Wakes;
    m_Scope.Every(config.BATTLE_ENEMY_ACTIVE_INTERVAL,
                  [this, count = wakes > 0 ? wakes : config.BATTLE_ENEMY_ACTIVE_COUNT] {
                      It().BattleEnemyManager().ActivationEnemy(count);
                  });
    It().Timer().StartPassTime();
    Fire(BattleStartReport{It().StageConfig()});
    m_Scope.When(It().UI().OpenBattleForm(It().StageConfig()), [this] { It().StartFight(); });
}

void BattlePhaseBattle::OnUpdate(float elapsed, float)
{
    if (It().IsFightOver()) return Through();
    It().Timer().Update(elapsed);
    It().CommonCD().Update(elapsed);
    It().UI().Update(elapsed);
    It().OnTimerIntervalUpdate();
    It().GoOnWithoutThem(elapsed);
}

void BattlePhaseBattle::OnLeave(bool isShutdown)
{
    if (!isShutdown) It().TimeStop().End(); // no picture, talk or page that follows is grey
    It().EndFight();
}

// ---- The end

void BattlePhaseFinish::OnEnter()
{
    It().Settled();
    The<BattleManager>().PlayBgMusic(false);
    It().BattleEnemyManager().StopTakingIn();
    It().UI().ShowBattleForm(false);
    HideRings();
    if (It().BattleFinishResult() == BattleFinishResultEnum::GIVE_UP) return OpenFinishForm();
    if (It().Rules().FallsSilent) {
        StartSolo("UISound", 0);
        m_Scope.AtEnd([] { StopSolo("UISound", 1); }); // he may leave meanwhile
    }
    if (!It().LastCameraMove().DoesMove) return Finish();
    m_Scope.Run([this] { return ZoomCamera(); });
}

static void GlideTo(engine::SceneObject& target)
{
    if (auto* eye = The<engine::World>().First<LookatPoint>()) eye->GlideTo(target);
}

static void GlideToLeader() // who may stand beside the view of a boss
{
    if (const RoleBase* leader = The<BattleManager>().GetMainRole()) GlideTo(leader->Object());
}

// The last picture shows each of them whole.
static Routine StandApart()
{
    constexpr float Room = 1.3f, Pace = 0.04f; // metres; in a step
    const auto step = [](RoleBase& hero, Vec3 way) {
        if (&hero != The<BattleManager>().GetMainRole() && hero.NavMeshAgent().OnMesh())
            hero.NavMeshAgent().Move(way);
    };
    for (;; co_await NextStep{}) {
        const auto& heroes = The<BattleManager>().BattleRoleGroup().GetAllAliveRoles();
        for (RoleBase* one : heroes) {
            for (RoleBase* other : heroes) {
                if (one == other) break;
                const Vec3 way = (one->Object().Position() - other->Object().Position()).Level();
                const float far = engine::Length(way);
                if (far >= Room) continue;
                const Vec3 apart = far > 0.01f ? way * (Pace / far) : Vec3{Pace, 0, 0};
                step(*one, apart);
                step(*other, apart * -1.f);
            }
        }
    }
}

Routine BattlePhaseFinish::ZoomCamera()
{
    constexpr float Near = 5, Far = -18;
    The<Clock>().SetSpeed(1);
    co_await RealSeconds{0.01f};
    Scope slow(m_Scope);
    The<Clock>().Slow(slow, 0.5f);
    It().Scene().ZoomCamera(m_Scope, 1, Near, engine::Ease::OutCubic);
    if (const auto ahead = It().LastCameraMove().Ahead) It().Scene().LookAhead(*ahead);
    MakeRoom();
    const bool isWon = It().BattleFinishResult() == BattleFinishResultEnum::MISSION_SUCESS;
    if (isWon) It().RoleCompose().ClearAllEntity(); // who still waited would stand there twice
    const Ref<engine::SceneObject> boss = isWon ? It().LastCameraMove().Boss : nullptr;
    if (boss) GlideTo(*boss);
    Scope stepping(m_Scope);
    if (isWon) stepping.Run([] { return StandApart(); });
    co_await RealSeconds{1};
    stepping.End();
    TurnWinners(true);
    if (isWon && !boss && !It().LastCameraMove().Ahead) GlideToLeader(); // the last picture is theirs
    It().Scene().ZoomCamera(m_Scope, 1, Far, engine::Ease::OutCubic);
    co_await RealSeconds{It().LastCameraMove().Slow - 1};
    slow.End();
    const float rest = It().LastCameraMove().Rest,
                first = std::min(rest, 1.2f); // they lie by then, and none has begun to fade
    co_await RealSeconds{first};
    if (boss) GlideToLeader();
    KeepTheFallen();
    co_await RealSeconds{rest - first};
    Finish();
}

void BattlePhaseBase::HideRings()
{
    for (RoleBase* hero : It().BattleRoleGroup().GetAllAliveRoles()) hero->ShowSelection(false, false);
    ShowFriendRings(It().BattleRoleGroup(), false);
}

void BattlePhaseBase::TurnWinners(bool isPosing)
{
    const auto* camera = engine::Camera::Main();
    if (!camera || It().BattleFinishResult() != BattleFinishResultEnum::MISSION_SUCESS) return;
    for (const RoleBase* hero : It().BattleRoleGroup().GetAllAliveRoles()) {
        const Vec3 way = (camera->Object().Position() - hero->Object().Position()).Level();
        engine::TurnTo(m_Scope, hero->GetRoleAngleGameObj(), engine::LookRotation(way), 0.4f).RealTime();
        auto* animator = hero->GetRoleAngleGameObj().Get<engine::Animator>();
        if (isPosing && animator) animator->CrossFade("Show", 0.2f);
    }
}

std::vector<engine::SceneObject*> BattlePhaseFinish::Fallen() const // who lost; none after a victory
{
    if (It().BattleFinishResult() == BattleFinishResultEnum::MISSION_SUCESS) return {};
    auto heroes = The<engine::World>().AllTagged("Player");
    std::erase_if(heroes, [](const engine::SceneObject* object) {
        const auto* hero = object->Get<RoleBase>();
        return !hero || !hero->IsDeaded();
    });
    return heroes;
}

// They vanish soon, but the last picture stays behind the form: so does how they lie there.
void BattlePhaseFinish::KeepTheFallen()
{
    for (engine::SceneObject* hero : Fallen()) {
        hero->EachBelow<engine::SkinnedRenderer>([&](engine::SkinnedRenderer& skin) {
            engine::MeshRef pose = skin.Snapshot(); // in the world
            if (!pose) return;
            auto& still = The<engine::World>().Make("Fallen");
            auto& renderer = still.Add<engine::MeshRenderer>();
            renderer.SetMesh(std::move(pose));
            renderer.SetShared(engine::Material::Make("Foremost"));
            m_Scope.AtEnd([still = Ref<engine::SceneObject>(&still)] {
                if (still) still->Destroy();
            });
        });
    }
}

// The dead step back from whoever has fallen, and not all of them stand there alike.
void BattlePhaseFinish::MakeRoom()
{
    const auto fallen = Fallen();
    if (fallen.empty()) return;
    Vec3 middle;
    for (const engine::SceneObject* hero : fallen) middle += hero->Position() / float(fallen.size());
    constexpr float Room = 2.2f, Crowd = 5; // metres round them: free, and how far the others step back
    for (Enemy* enemy : It().BattleEnemyManager().GetAllEnemy()) {
        const Vec3 way = (enemy->Object().Position() - middle).Level();
        const float far = engine::Length(way);
        if (far > Crowd || enemy->IsDead()) continue;
        if (auto* tree = enemy->Object().Get<engine::Tree>()) tree->Pause();
        engine::MoveTo(m_Scope, enemy->Object(), middle + engine::Normalize(way) * (Room + far * (1 - Room / Crowd)),
                       0.8f);
        enemy->Body().SetSpeed(The<engine::LookRandom>().Float(0.5f, 1.3f));
        if (enemy->IsOrdinaryZombie() && The<engine::LookRandom>().Int(0, 3) == 0)
            enemy->Body().Play("ZB001_Walk_4", 0.2f);
    }
}

void BattlePhaseFinish::Finish()
{
    StopSolo("UISound", 1);
    The<InputManager>().DisableInput();
    TurnWinners(false); // he may have been steered since
    const int group = It().StageConfig().EndPlotGroupID;
    if (It().BattleFinishResult() == BattleFinishResultEnum::MISSION_SUCESS && group != 0)
        It().UI().ShowPlotGroup(m_Scope, group, [this] { OpenFinishForm(); });
    else
        OpenFinishForm();
}

void BattlePhaseFinish::OpenFinishForm() { It().UI().OpenFinishForm(It().Settled()); }

}
