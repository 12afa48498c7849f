#pragma once
#include "engine/draw/model_view.h"
#include "game/meta/recruit/recruit_data.h"
#include "game/ui/game_form.h"

namespace game {

class ClipPlayManager;

// Shows new heroes, one after the other.
class RecruitGetRoleForm : public GameForm {
public:
    static std::any Sample();

private:
    void Bind() override;
    void OnOpened() override;
    void ShowRole();
    void CloseOnce();

    RecruitGetRoleFormData m_Data;
    size_t m_Index = 0; // index of the next hero to show
    bool m_IsClose = false;
};

// Shows the box with the drawn rewards as a 3D scene. The player opens it with a touch. The colour of its light shows
// the highest quality inside.
class OpenBoxForm : public GameForm {
public:
    static std::any Sample();

private:
    void Bind() override;
    void OnOpened() override;
    void Update(float elapsed, float realElapsed) override;
    void OnClosed() override;
    void Clear();
    void PutBox(const engine::Template& object);
    void FinishOpening();

    std::unique_ptr<engine::ModelView> m_View;
    engine::Ref<ClipPlayManager> m_Cutscene;
};

}
