/*
 * Runs the cutscene of the recruit box and colours its light. Open starts the timeline and stores
 * the callback; Touch first resumes the paused timeline and later ends it, and PlayComplete, also
 * reached when the timeline stops by itself, makes the callback. The quality given to SetQuality
 * selects the light colours and the chime.
 */
#include "game/scene/recruit_box.h"

#include "engine/draw/renderer.h"
#include "engine/input/input.h"
#include "game/core/asset_ids.h"
#include "game/core/sounds.h"

namespace game {

constexpr UISoundId BoxDoorSound = 60300;
// The quality is added to this number: N plays 60301, SR (2) plays 60303.
constexpr UISoundId PlainBoxSound = 60301;

using namespace engine;

// ---- The cutscene

void ClipPlayManager::Fields(Archive& a) { a("anim", m_Anim)("glow", m_Glow)("doorDamage", m_DoorDamage); }

void ClipPlayManager::OnEnable()
{
    m_Timeline = &Object().Need<Timeline>();
    m_Timeline->WhenStopped(m_Scope, [this] { PlayComplete(); });
    if (m_Anim) m_Anim->Set("isOpen", false);
}

void ClipPlayManager::Open(std::function<void()> complete)
{
    constexpr float Seconds = 2;
    m_Complete = std::move(complete);
    m_IsOpen = m_IsCanOnClick = false;
    // Counted in real time, so slowed game time does not lengthen the wait.
    m_Scope.After(
        Seconds, [this] { m_IsCanOnClick = true; }, Time::Real);
    if (!m_Timeline->IsPlaying()) m_Timeline->Play();
}

void ClipPlayManager::OnFrame(float)
{
    if (The<Input>().WasPointerPressed()) Touch();
}

void ClipPlayManager::Touch()
{
    if (!m_IsCanOnClick) return;
    // The door sound belongs to the first accepted touch only; m_IsOpen stays true until the next
    // Open.
    if (!std::exchange(m_IsOpen, true)) {
        StopMusic();
        PlayUISound(BoxDoorSound);
    }
    // A timeline that is not waiting at its pause is ended at once.
    if (!m_Timeline->IsPaused()) return PlayComplete();
    if (m_Anim) m_Anim->Set("isOpen", true);
    if (m_DoorDamage) m_DoorDamage->Play();
    if (m_Glow) m_Glow->SetActive(false);
    m_Timeline->Resume();
}

void ClipPlayManager::PlayComplete()
{
    m_IsCanOnClick = false;
    const auto complete = std::exchange(m_Complete, nullptr); // moved out first: Stop() calls PlayComplete again
    m_Timeline->Stop();
    if (complete) complete();
}

// ---- The light inside the box

void ClipRecruitQuality::Fields(Archive& a) { a("qualityColor", m_QualityColor)("lightObj", m_LightObj)("ps", m_Ps); }

void ClipRecruitQuality::SetQuality(QualityEnum quality)
{
    m_Quality = quality;
    const size_t index = size_t(quality);
    // m_Quality is already set here, so the chime follows the quality even if the light cannot.
    if (!m_LightObj || !m_Ps || m_QualityColor.size() != 6 || index >= m_QualityColor.size()) return;
    const QualityInfo& info = m_QualityColor[index];
    m_LightObj->ForEachInChildren<Renderer>(
        [&info](Renderer& light) { light.OwnMaterial().Set("_MainColor", info.mainCol); }, Inactive::Include);
    m_Ps->Settings().Colors = info.psCol;
}

bool ClipRecruitQuality::OnCall(Name operation, const CallValues&)
{
    static const Name chime = "Chime";
    if (operation != chime) return false;
    PlayUISound(PlainBoxSound + int(m_Quality));
    return true;
}

}
