#pragma once
#include "engine/app/entity.h"
#include "engine/draw/model_view.h"
#include "engine/gui/widget.h"
#include "game/core/engine_names.h"
#include "game/core/entity_kinds.h"

#include <functional>

// Shows effects and models that code chooses for a form. Widget::PlayEffect shows those that a package names.
namespace game {

struct DRUIEffect;

// Shows an effect in a widget, by its row or by its name. The callback gets the object, or null if loading failed.
class UIEffectComponent {
public:
    using Callback = std::function<void(Ref<engine::SceneObject>)>;
    // Id 0 or without a row: shows nothing and does not call back. Position (0, 0, 0): the effect's own position.
    void ShowUIEffect(int effectId, engine::Widget& graph, Callback callback = {}, Vec3 position = {});
    void ShowUIEffect(const std::string& effectPath, engine::Widget& graph, Callback callback = {},
                      Vec3 position = {});
    static void DestroyUIEffect(engine::Widget& graph);

private:
    Scope m_Scope;
};

class UIEffectData : public engine::EntityData {
public:
    UIEffectData(int effectId, engine::Widget& parent, bool isInfinite = false); // throws if the id has no row
    const DRUIEffect& Row;
    Ref<engine::Widget> ParentEntity;
    float LifeTime = 1; // seconds of game time
    bool IsInfinite;
    bool IsResetPositionAndRotation = false; // true: sets ParentEntity to ResetPosition and ResetRotation
    Vec2 ResetPosition;
    float ResetRotation = 0; // rotation of ParentEntity in degrees
};

class UIEffect : public engine::Entity { // hides itself after its LifeTime
public:
    static constexpr const engine::EntityKind& Kind = Kinds::UIEffect;

protected:
    void OnShow(engine::EntityData& data) override;
    void OnUpdate(float elapsed, float realElapsed) override;

private:
    UIEffectData* m_Data = nullptr;
    float m_LifeTimer = 0;
};

class UIEntitytData : public engine::EntityData {
public:
    // `graph`: a picture element, on which the model appears. `background` is shown behind it. Throws if the id has
    // no row.
    UIEntitytData(int effectId, engine::Widget& graph, engine::Widget* background = nullptr);
    Ref<engine::Widget> ParentEntity, Image1;
};

// A model in a picture element, seen through the first camera among the model's child objects. It is shown until it
// is hidden or the picture element is removed.
class UIEntity : public engine::Entity {
public:
    static constexpr const engine::EntityKind& Kind = Kinds::UIEffect;

protected:
    void OnShow(engine::EntityData& data) override;
    void OnUpdate(float elapsed, float realElapsed) override;
    void OnHide(bool isShutdown) override;

private:
    UIEntitytData* m_Data = nullptr;
    std::unique_ptr<engine::ModelView> m_RenderImage;
};

}
