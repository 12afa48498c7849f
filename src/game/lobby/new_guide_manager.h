#pragma once
#include "game/core/enums/lobby.h"
#include "game/core/question.h"
#include "game/data/rows/system.h"
#include "game/save/records/progress_records.h"
#include "game/save/saved_feature.h"

#include <string>

namespace game {

// A step as it is shown.
struct VONewGuideInfo : DRNewGuide {
    explicit VONewGuideInfo(int guideId);
    std::string DialogRoleIcon; // moves
    std::string TextKey;
    void OnGuideCompleteAction() const;
};

struct NewGuideFormData {
    VONewGuideInfo GuideInfo;
};

// The page of the lobby's bar that is shown; none while the lobby is closed.
inline const Question<std::optional<MenuPanelIndexEnum>()> CurrentMenuPanel{"CurrentMenuPanel"};

// Leads a new player through his first streets: a chain of steps, each with its conditions. It knows no page: a step
// names what must be pressed, NewGuideForm finds it and says when it was done. What is done is saved at once, so the
// guide goes on wherever the game ended.
class NewGuideManager : public SavedFeature<NewGuideSave> {
public:
    NewGuideManager();
    void Init() override;

    bool IsEnableGuide() const { return m_IsEnableGuide; }
    // True while another page covers what the running step is about: it then blocks nothing on that page.
    void SetCovered(bool isCovered) { m_IsCovered = isCovered; }
    bool IsRunning(int guideId) const { return m_IsGuiding && m_Saved.CurrentGuideId == guideId; }
    int WillGuideId() const { return m_Saved.WillGuideId; } // the next one; 0 after the last
    bool IsComplete(int guideId) const;
    int FindCanGuideId() const; // the next one if it is due, else 0
    bool SendsOut() const;      // it has nothing to show just now, and the player still needs a hand
    bool CheckCompleteCondition(const DRNewGuide& guide) const;

    void CheckGuide(); // begins the next step if it is due
    void ExecuteGuide(int guideId);
    void CompleteGuide(int guideId); // in turn or not; the chain goes on behind it
    void Interrupt(int guideId);     // its page has gone, and nobody did what it asked for
    void CheckResetGuide();          // goes back to the beginning of an unfinished lesson

private:
    void Create() override;
    void Complete() override;
    void Listen() override;
    void Finish(const DRNewGuide& guide);
    void GoBack(); // to where an unfinished lesson begins anew

    bool m_IsEnableGuide = false, m_IsGuiding = false, m_IsCovered = false;
};

}
