#pragma once
#include "game/battle/population/parachute.h"
#include "game/battle/population/pickup.h"
#include "game/core/engine_names.h"
#include "game/data/cell_types.h"

namespace game {

struct DRAirDropBase;
enum class AirDropItemTypeEnum;

enum class AirDropBoxType { AirDropTriggerBox = 1, AirDropAutoBox }; // crate opened by a hero; crate opening itself

struct AirDropParachuteData : SceneEntityData {
    static constexpr const char* Asset = "AirDropObjects/AirDropParachute";
    AirDropParachuteData(IntLists airDropLib, int boxType);

    const IntLists AirDropLib; // [id of the content, weight]
    const AirDropBoxType BoxType;
    Vec3 TargetPosition; // where the crate lands
};

class AirDropParachute : public Parachute {
protected:
    void OnShow(engine::EntityData& data) override;

private:
    void OnMoveComplete(const AirDropParachuteData& data);
};

struct AirDropBoxData : SceneEntityData {
    static constexpr const char* Asset = "AirDropObjects/AirDropBox";
    AirDropBoxData(int uid, IntLists airDropLib, AirDropBoxType boxType);

    const int Uid; // id of the air drop
    const IntLists AirDropLib;
    const AirDropBoxType BoxType;
};

// A crate on the ground. When it opens, one of its possible contents appears.
class AirDropBox : public Pickup {
public:
    AirDropBox() : Pickup(3) {}
    int Uid() const { return m_Data->Uid; }
    bool IsOpen() const { return m_IsActivated; }              // true also while the crate is opening
    bool IsUseful() const { return !UsefulLibrary().empty(); } // at least one possible content would help a hero

protected:
    void OnShow(engine::EntityData& data) override;
    void OnHide(bool isShutdown) override;
    bool PickUp(RoleBase& hero) override;

private:
    void Open();
    IntLists UsefulLibrary() const;
    void CreateAirDropPropsEntity() const;

    AirDropBoxData* m_Data = nullptr;
    bool m_IsActivated = false;
};

struct AirDropPropsData : SceneEntityData {
    static std::string AssetOf(const DRAirDropBase& row);
    AirDropPropsData(int airDropId, int uid);

    const int Uid; // id of the air drop
    const AirDropItemTypeEnum AirDropItemType;
};

// The content of a crate. Fires BattleAirDropRemoveResponseEventArgs when it is used or removed.
class AirDropPropBase : public Pickup {
public:
    AirDropPropBase() : Pickup(1.5f) {}
    virtual bool IsAssigned() { return true; } // true: the content flies to a hero by itself

protected:
    void OnShow(engine::EntityData& data) override;
    void OnHide(bool isShutdown) override;
    bool PickUp(RoleBase& hero) override { return false; } // by default, a hero's touch has no effect
    void PopUp();
    void NotifyRemoved();

    AirDropPropsData* m_DropData = nullptr;

private:
    bool m_IsRemovalNotified = false;
};

// Crate content that stays on the ground until a hero touches it, and then acts at once.
class AirDropProp_Common : public AirDropPropBase {
public:
    bool IsAssigned() override { return false; }

protected:
    void OnShow(engine::EntityData& data) override;
    void OnHide(bool isShutdown) override;
    bool PickUp(RoleBase& hero) override;

private:
    int m_RingId = 0; // id of the effect on the ground below this crate content
};

// Crate content that flies to a nearby hero whose attributes can still grow.
class AirDropProp_StrengthAttrs : public AirDropPropBase {
public:
    bool IsAssigned() override; // chooses a nearby hero, unless a hero is already chosen

protected:
    void OnShow(engine::EntityData& data) override;
    void OnUpdate(float elapsed, float realElapsed) override;

private:
    Ref<RoleBase> m_Role;
    int m_RoleId = 0; // id of the chosen hero; if he dies, the crate's content waits for his return
    float m_WaitTime = 0;
    bool m_IsUsed = false;
};

// Crate content that calls a helicopter, which brings a dead hero back.
class AirDropProp_ReviveRole : public AirDropPropBase {
public:
    static int PendingRevivals(); // number of dead heroes for whom a helicopter was called but has not arrived yet

protected:
    void OnShow(engine::EntityData& data) override;

private:
    friend class AirDropHelicopter;
    bool m_IsPending = false;
};

struct AirDropHelicopterData : SceneEntityData {
    AirDropHelicopterData(Vec3 targetPosition, AirDropProp_ReviveRole& reviveItem);
    const Vec3 TargetPosition;
    const Ref<AirDropProp_ReviveRole> ReviveItem;
};

class AirDropHelicopter : public SceneEntity {
public:
    static constexpr const engine::EntityKind& Kind = Kinds::Drop;

protected:
    void OnShow(engine::EntityData& data) override;
    void OnHide(bool isShutdown) override;

private:
    int m_EnterSoundId = 0;
};

// The rope on which a revived hero descends.
class AirDropLine : public SceneEntity {
public:
    static constexpr const engine::EntityKind& Kind = Kinds::Drop;
    static void Show(Vec3 position);

protected:
    void OnShow(engine::EntityData& data) override;
};

}
