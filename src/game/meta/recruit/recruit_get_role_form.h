#pragma once
#include "engine/draw/model_view.h"
#include "game/meta/recruit/recruit_data.h"
#include "game/scene/recruit_box.h"
#include "game/ui/game_form.h"

namespace game {

// New heroes, one after the other.
class RecruitGetRoleForm : public GameForm {
public:
    static std::any Sample();

private:
    void Bind() override;
    void Opened() override;
    void ShowRole();
    void CloseOnce();

    RecruitGetRoleFormData m_Data;
    size_t m_Index = 0; // of the next one
    bool m_IsClose = false;
};

// The box that a draw brings, on a stage of its own. It waits for a touch, and its light tells what is in it.
class OpenBoxForm : public GameForm {
public:
    static std::any Sample();

private:
    void Bind() override;
    void Opened() override;
    void Update(float elapsed, float realElapsed) override;
    void Closed() override;
    void Clear();
    void PutBox(const engine::Template& object);
    void Over();

    std::unique_ptr<engine::ModelView> m_View;
    engine::Ref<ClipPlayManager> m_Film;
    bool m_IsDone = false;
};

}
