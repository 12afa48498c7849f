#include "game/battle/control/battle_manager.h"

#include "engine/app/entity.h"
#include "engine/base/random.h"
#include "engine/draw/camera.h"
#include "engine/draw/renderer.h"
#include "engine/motion/animator.h"
#include "engine/world/world.h"
#include "game/core/kinds.h"
#include "game/core/loading_page.h"
#include "game/core/scene_events.h"
#include "game/core/sounds.h"

namespace game {

using engine::Entities;
using engine::Entity;

namespace {

struct PlainZombieDied {
    int EntityId;
};

// Walks to the one who shoots, until it is hit often enough.
class PlainZombie : public Entity {
public:
    static constexpr const engine::EntityKind& Kind = Kinds::Enemy;

    void Hit(float damage)
    {
        m_Now.Health -= damage;
        if (m_Now.Health > 0) return;
        Fire(PlainZombieDied{Id()});
        The<Entities>().Hide(*this);
    }

private:
    struct Life {
        float Health = 100;
    };
    void OnShow(engine::EntityData&) override { m_Now = {}; }
    void OnUpdate(float elapsed, float) override
    {
        const Vec3 way = Vec3{} - Object().Position();
        if (Length(way) < 1) return;
        Object().SetPosition(Object().Position() + Normalize(way) * (1.5f * elapsed));
        Object().LookAt({});
    }
    void OnInit() override
    {
        if (auto* animator = Object().Below<engine::Animator>(engine::Inactive::Too)) animator->Play("ZB001_Walk_1");
    }
    Life m_Now;
};

// Stands and shoots.
class PlainHero : public Entity {
public:
    static constexpr const engine::EntityKind& Kind = Kinds::Role;

private:
    void OnShow(engine::EntityData&) override
    {
        if (auto* animator = Object().Below<engine::Animator>()) animator->Play("Idle");
    }
};

engine::SceneObject& MakeCamera()
{
    engine::SceneObject& camera = The<engine::World>().Make("PlainCamera");
    const Quat view = engine::Euler(52, 0, 0);
    camera.SetRotation(view);
    camera.SetPosition(Vec3{0, 1, 0} - view * engine::Forward * 20.f);
    camera.Add<engine::Camera>();
    engine::SceneObject& light = The<engine::World>().Make("PlainLight", &camera);
    light.SetRotation(engine::Euler(50, -30, 0));
    light.Add<engine::Light>();
    return camera;
}

}

void BattleManager::InitBattle(BattleModeEnum)
{
    m_Scope.Begin();
    m_Scope.AtEnd([camera = Ref<engine::SceneObject>(&MakeCamera())] {
        if (camera) camera->Destroy();
    });
    auto hero = std::make_shared<engine::EntityData>();
    hero->AssetName = "Role/Role1001";
    The<Entities>().Show<PlainHero>(hero);
    m_IsFinished = false;
    m_Kills = 0;
    m_Coming = m_Left = 20;
    m_Scope.On<PlainZombieDied>([this] {
        ++m_Kills;
        --m_Left;
    });
    m_Scope.Every(0.25f, [this] {
        if (m_Coming > 0) ShowZombie();
    });
    m_Scope.Every(0.1f, [] {
        Entity* nearest = nullptr;
        for (Entity* entity : The<Entities>().InGroup(Kinds::Enemy.Group)) {
            if (!nearest || Length(entity->Object().Position()) < Length(nearest->Object().Position()))
                nearest = entity;
        }
        if (auto* zombie = dynamic_cast<PlainZombie*>(nearest)) zombie->Hit(25);
    });
    CloseLoadingPage(0.4f, {});
}

void BattleManager::ShowZombie()
{
    --m_Coming;
    auto data = std::make_shared<engine::EntityData>();
    data->AssetName = "Enemy/ZB_Shambler";
    data->Position = engine::Euler(0, The<engine::Random>().Float(0, 360), 0) * Vec3{0, 0, 12};
    The<Entities>().Show<PlainZombie>(data);
}

void BattleManager::Update(float, float)
{
    if (m_IsFinished || m_Left > 0) return;
    m_IsFinished = true;
    m_Scope.After(1, [] { Fire(BackToMenu{}); });
}

void BattleManager::ClearBattle()
{
    m_IsFinished = true;
    m_Scope.End();
}

void BattleManager::PlayBgMusic(bool isPlaying)
{
    if (isPlaying)
        PlayMusic(2001);
    else
        StopMusic();
}

}
