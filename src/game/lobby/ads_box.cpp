#include "game/lobby/ads_box.h"

#include "engine/app/forms.h"
#include "engine/draw/camera.h"
#include "engine/motion/tween.h"
#include "game/core/enums/lobby.h"
#include "game/core/form_ids.h"
#include "game/lobby/ads_reward_manager.h"
#include "game/lobby/chapter_events.h"
#include "game/lobby/chapter_map.h"
#include "game/meta/items/reward_popup.h"

namespace game {

void AdsBox::OnStart()
{
    Hide();
    m_Scope.On<SceneChapterUpDateCompletEvent>([this] { BoxRefresh(); }); // the map has changed
    m_Scope.On<DBAdsBoxRefreshEvent>([this] {
        m_HasNextBox = m_IsOpen;
        BoxRefresh();
    });
    m_Scope.On<OpenAdsBox>([this](const OpenAdsBox& event) { BoxOpen(event.Reward); });
    m_Scope.On<AdsBoxCameraLensZoom>([this](const AdsBoxCameraLensZoom& zoom) { CameraLensZoom(zoom.IsIn); });
    m_Scope.After(2, [this] {
        PlayShake();
        m_Scope.Every(4, [this] { PlayShake(); });
    });
}

Vec3 AdsBox::Middle() const { return m_Box->Position() + Vec3{0, 0.5f * m_Box->Scale().Y, 0}; }

void AdsBox::BoxRefresh()
{
    if (m_IsOpen) return;
    Object().SetPosition(The<ChapterMap>().Scene().GetBoxPoint());
    for (const auto* part : {&m_Box, &m_Standby}) (*part)->SetActive(The<AdsRewardManager>().IsRefreshBox());
}

void AdsBox::Hide()
{
    m_Box->SetActive(false);
    m_Standby->SetActive(false);
}

void AdsBox::PlayShake()
{
    if (!m_IsStartOpen && m_Box->IsSelfActive()) engine::Shake(m_Scope, *m_Box, 0.09f, 0.45f);
}

// The box trembles, jumps, and disappears in sparks.
void AdsBox::BoxOpen(CommonGetRewardFormData reward)
{
    if (std::exchange(m_IsStartOpen, true)) return;
    const Vec3 fullScale = m_Box->LocalScale();
    engine::Sequence opening(m_Scope);
    opening.Add(engine::Shake(m_Scope, *m_Box, 0.12f, 0.6f));
    opening.Add(engine::LocalScaleTo(m_Scope, *m_Box, fullScale * Vec3{1.15f, 0.7f, 1.15f}, 0.12f));
    opening.Call([this] {
        m_Standby->SetActive(false);
        m_Opening->Play();
    });
    opening.Add(engine::LocalScaleTo(m_Scope, *m_Box, fullScale * 0.01f, 0.18f));
    opening.Wait(0.4f).Call([this, fullScale, reward = std::move(reward)] {
        m_Box->SetActive(false);
        m_Box->SetLocalScale(fullScale);
        Show(reward);
    });
}

void AdsBox::Show(CommonGetRewardFormData reward)
{
    reward.CallBack = [box = Ref<AdsBox>(this)] {
        if (box) box->m_IsStartOpen = false;
        Fire(AdsBoxCameraLensZoom{false});
    };
    ShowGetReward(std::move(reward));
}

void AdsBox::CameraLensZoom(bool isIn)
{
    engine::Camera* camera = engine::Camera::Main();
    if (isIn == m_IsOpen || !camera) return;
    m_IsOpen = isIn;
    auto& forms = The<engine::Forms>();
    Vec3 position = m_Original;
    Quat rotation = m_OriginalRotation;
    if (isIn) {
        m_Original = camera->Object().Position();
        m_OriginalRotation = camera->Object().Rotation();
        position = Middle() + Vec3{0, 3.8f, -2.8f};
        rotation = engine::LookRotation(Middle() - position);
        forms.SetVisible(UIFormId::MenuForm, false);
    } else {
        if (!std::exchange(m_HasNextBox, false)) The<AdsRewardManager>().SetBoxAlready(false);
        BoxRefresh();
    }
    engine::TurnTo(m_Scope, camera->Object(), rotation, 1);
    engine::MoveTo(m_Scope, camera->Object(), position, 1.25f).Then([&forms, isIn] {
        if (isIn) return void(forms.Open(UIFormId::AdsForm));
        forms.Close(UIFormId::AdsForm);
        forms.Open(UIFormId::MenuForm, MenuPanelIndexEnum::MenuMain);
    });
}

}
