/*
 * Shows effects and models inside widgets in three ways. UIEffectComponent loads a template and
 * hosts the new object in the widget. UIEffect does the same with an entity that a timer hides,
 * and UIEntity draws its model into a picture that the widget shows. A widget can vanish at any
 * time, so all of them hold it by Ref and test it before use.
 */
#include "game/unused/ui_effect.h"

#include "engine/app/tables.h"
#include "engine/base/assets.h"
#include "engine/world/template.h"
#include "engine/world/world.h"
#include "game/core/asset_names.h"
#include "game/data/rows/system.h"
#include "game/data/tables.h"

namespace game {

void UIEffectComponent::ShowUIEffect(int effectId, engine::Widget& graph, Callback callback, Vec3 position)
{
    const DRUIEffect* row = engine::Rows<DRUIEffect>().Find(effectId);
    if (row) ShowUIEffect(row->AssetName, graph, std::move(callback), position);
}

void UIEffectComponent::ShowUIEffect(const std::string& effectPath, engine::Widget& graph, Callback callback,
                                     Vec3 position)
{
    const auto effect = The<engine::Assets>().Load<engine::Template>(AssetUtility::GetEffectAsset(effectPath));
    // If the widget vanishes during loading, no object is made and the callback gets null,
    // although the load succeeded.
    m_Scope.When(effect, [=, host = Ref(&graph)](const engine::Asset<engine::Template>& loaded) {
        Ref<engine::SceneObject> object;
        if (loaded && host) {
            object = &The<engine::World>().Make(*loaded.Get());
            host->Host(object);
            if (position != Vec3{}) object->SetLocalPosition(position);
        }
        if (callback) callback(object);
    });
}

void UIEffectComponent::DestroyUIEffect(engine::Widget& graph)
{
    if (const auto hosted = graph.Hosted()) hosted->Destroy();
}

UIEffectData::UIEffectData(int effectId, engine::Widget& parent, bool isInfinite)
    : Row(GetDRUIEffect(effectId)), ParentEntity(&parent), IsInfinite(isInfinite)
{
    AssetName = Row.AssetName;
}

void UIEffect::OnShow(engine::EntityData& data)
{
    // Throws std::bad_cast if the entity is shown with data of another type.
    m_Data = &dynamic_cast<UIEffectData&>(data);
    m_LifeTimer = 0;
    engine::Widget* parent = m_Data->ParentEntity.Get();
    // Without a parent the object is not hosted, but OnUpdate still counts and hides it.
    if (!parent) return;
    parent->Host(&Object());
    if (!m_Data->IsResetPositionAndRotation) return;
    parent->SetX(m_Data->ResetPosition.X);
    parent->SetY(m_Data->ResetPosition.Y);
    parent->SetRotation(m_Data->ResetRotation);
}

void UIEffect::OnUpdate(float elapsed, float)
{
    // An infinite effect does not even count. With LifeTime 1 and updates of 0.4 seconds, the
    // timer reaches 1.2 in the third update and hides the effect.
    if (!m_Data->IsInfinite && (m_LifeTimer += elapsed) > m_Data->LifeTime) The<engine::Entities>().Hide(*this);
}

UIEntitytData::UIEntitytData(int effectId, engine::Widget& graph, engine::Widget* background)
    : ParentEntity(&graph), Image1(background)
{
    AssetName = GetDRUIEffect(effectId).AssetName;
}

void UIEntity::OnShow(engine::EntityData& data)
{
    m_Data = &dynamic_cast<UIEntitytData&>(data);
    // Leaves m_RenderImage null. OnUpdate then finds no widget either and hides the entity without
    // touching it.
    if (!m_Data->ParentEntity) return;
    engine::Widget& graph = *m_Data->ParentEntity;
    // Sized like the widget, but at least 1 by 1, since a width below 1 would be cut to 0.
    m_RenderImage =
        std::make_unique<engine::ModelView>(std::max(int(graph.Width()), 1), std::max(int(graph.Height()), 1));
    Object().SetParent(&m_RenderImage->Root(), engine::Keep::Local);
    Object().SetLayer(engine::ModelView::Layer(), true);
    graph.SetPicture(m_RenderImage->Picture());
    if (m_Data->Image1) m_Data->Image1->SetVisible(true);
}

// The picture needs a new request in each update to follow the model's movement. When the widget
// is gone, nothing can show it, so the entity ends.
void UIEntity::OnUpdate(float, float)
{
    if (m_Data->ParentEntity)
        m_RenderImage->RequestDrawing();
    else
        The<engine::Entities>().Hide(*this);
}

void UIEntity::OnHide(bool)
{
    Object().SetParent(nullptr, engine::Keep::Local); // else the object would be destroyed with m_RenderImage
    m_RenderImage = nullptr;
    // The widget may be gone already, as when OnUpdate hides the entity for that reason.
    if (m_Data->ParentEntity) m_Data->ParentEntity->SetPicture("");
    if (m_Data->Image1) m_Data->Image1->SetVisible(false);
}

}
