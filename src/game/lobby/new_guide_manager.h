#pragma once
#include "game/core/enums/lobby.h"
#include "game/core/query.h"
#include "game/data/rows/system.h"
#include "game/save/records/progress_records.h"
#include "game/save/saved_feature.h"

#include <string>

namespace game {

// A step of the guide with its texts and pictures.
struct VONewGuideInfo : DRNewGuide {
    explicit VONewGuideInfo(int guideId);
    std::string DialogRoleIcon; // name of an animated picture of the speaking hero
    std::string TextKey;
    void OnGuideCompleteAction() const;
};

struct NewGuideFormData {
    VONewGuideInfo GuideInfo;
};

// Returns the current page of the lobby's bar. Empty: the lobby is closed.
inline const Query<std::optional<MenuPanelIndexEnum>()> CurrentMenuPanel{"CurrentMenuPanel"};

// The guide for new players: a chain of steps, each with its conditions. This class does not depend on pages: a step
// has the path of the button to press; NewGuideForm finds the button and reports the click. Completed steps are saved
// at once, so that the guide continues after a restart.
class NewGuideManager : public SavedFeature<NewGuideSave> {
public:
    NewGuideManager();
    void Init() override;

    bool IsEnableGuide() const { return m_IsEnableGuide; }
    // True while another page covers the button of the current step: the step then blocks nothing on that page.
    void SetCovered(bool isCovered) { m_IsCovered = isCovered; }
    bool IsRunning(int guideId) const { return m_IsGuiding && m_Saved.CurrentGuideId == guideId; }
    int WillGuideId() const { return m_Saved.WillGuideId; } // id of the next guide step; 0: all are completed
    bool IsComplete(int guideId) const;
    int FindCanGuideId() const;   // id of the next guide step if its conditions are met, else 0
    bool NeedsBattleHint() const; // true: the guide has no step to show until the player starts the next battle
    bool CheckCompleteCondition(const DRNewGuide& guide) const;

    void CheckGuide(); // starts the next step if its conditions are met
    void ExecuteGuide(int guideId);
    void CompleteGuide(int guideId); // completes any step; the chain continues after that step
    void Interrupt(int guideId);     // called when a step's page closes before the player has completed it
    void CheckResetGuide();          // returns to the first step of an unfinished lesson, and saves

private:
    void CreateData() override;
    void OnLoaded() override;
    void Subscribe() override;
    void Finish(const DRNewGuide& guide);
    void RestartLesson(); // returns to the first step, if the lesson (a series of guide steps) is unfinished

    bool m_IsEnableGuide = false, m_IsGuiding = false, m_IsCovered = false;
};

}
