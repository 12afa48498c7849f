#pragma once
#include "engine/app/entity.h"
#include "engine/gui/widget.h"
#include "game/core/kinds.h"
#include "game/core/names.h"

#include <functional>

// Effects and models in forms, beside those that packages name (Widget::PlayEffect).
namespace game {

struct DRUIEffect;

// By its row or by its name, hosted by a widget; the callback gets the object, or none when it is not there.
class UIEffectComponent {
public:
    using Callback = std::function<void(Ref<engine::SceneObject>)>;
    void ShowUIEffect(int effectId, engine::Widget& graph, Callback callback = {}, Vec3 position = {}); // 0: nothing
    void ShowUIEffect(const std::string& effectPath, engine::Widget& graph, Callback callback = {},
                      Vec3 position = {}); // (0, 0, 0): where the effect itself stands
    static void DestroyUIEffect(engine::Widget& graph);

private:
    Scope m_Scope;
};

class UIEffectData : public engine::EntityData {
public:
    UIEffectData(int effectId, engine::Widget& parent, bool isInfinite = false); // no row: an error
    const DRUIEffect& Row;
    Ref<engine::Widget> ParentEntity;
    float LifeTime = 1; // game seconds
    bool IsInfinite;
    Ref<engine::Widget> Image1; // shown behind it; may be none
};

class UIEffect : public engine::Entity { // goes by itself
public:
    static constexpr const engine::EntityKind& Kind = Kinds::UIEffect;

protected:
    void OnShow(engine::EntityData& data) override;
    void OnUpdate(float elapsed, float realElapsed) override;

private:
    UIEffectData* m_Data = nullptr;
    float m_LifeTimer = 0;
};

class UIEntity : public UIEffect {}; // a model, shown with IsInfinite until somebody hides it

}
