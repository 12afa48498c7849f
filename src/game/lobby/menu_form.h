#pragma once
#include "game/core/enums/lobby.h"
#include "game/ui/game_form.h"

#include <functional>

namespace game {

class LobbyButton;
class MenuSidePanel;

// The lobby's page over the chapter map: counters, difficulty, and the button that leads out.
class MenuMainPanel : public View {
public:
    using View::View;
    void Open(); // the bottom bar has turned to it
    void Close();
    void RefreshMain() { Refresh(); }
    std::function<void()> OpenGems;

private:
    void Bind() override;
    void Refresh() override;
    void BattleBtnStatu();
    void ShowGuidFinger();
    void ShowBoxButton();
    void BindStageJump();
    void CheckRecommendGift();
    void OnBeginBattle();
    void OnMapTap();
    void DiffSwitch(int difficulty);
    MenuSidePanel *m_Left = nullptr, *m_Right = nullptr;
    LobbyButton* m_Beside[2] = {};
};

// The five pages of the lobby. The battle's is the main panel, the others open a form.
class MenuBottomPanel : public View {
public:
    using View::View;
    void SetMain(MenuMainPanel& main) { m_Main = &main; }
    void OpenPlane(MenuPanelIndexEnum panel);
    void ClosePlane();                    // what is shown now
    void OnTab(MenuPanelIndexEnum panel); // its button was pressed
    void RefreshBottomBtn();
    MenuPanelIndexEnum CurrentPanel() const { return m_CurrentPanel; }
    Widget* GetBtnByFunctionId(FunctionEnum function) const; // its tab; none for what has none

private:
    void Bind() override;
    MenuMainPanel* m_Main = nullptr;
    MenuPanelIndexEnum m_CurrentPanel = MenuPanelIndexEnum::MenuMain;
    bool m_IsShown = false;
};

class MenuForm : public GameForm {
public:
    MenuPanelIndexEnum CurrentPanel() const { return m_Bottom->CurrentPanel(); }
    Widget* GetBtnByFunctionId(FunctionEnum function) const { return m_Bottom->GetBtnByFunctionId(function); }

private:
    void Bind() override;
    void Opened() override;
    void Closed() override;
    void Update(float elapsed, float realElapsed) override;
    void CheckPopWindow();
    bool AnnounceLevel();
    MenuMainPanel* m_Main = nullptr;
    MenuBottomPanel* m_Bottom = nullptr;
};

}
