#pragma once
#include "game/core/enums/lobby.h"
#include "game/ui/game_form.h"

#include <functional>

namespace game {

class LobbyButton;
class MenuSidePanel;

// The lobby's main page over the chapter map: counters, difficulty, and the button that starts a battle.
class MenuMainPanel : public View {
public:
    using View::View;
    void Open(); // called when the player selects this page in the bottom bar
    void Close();
    void RefreshMain() { Refresh(); }
    std::function<void()> OnDiamondsClick;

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
    LobbyButton* m_BesideStart[2] = {};
};

// The bar with the five pages of the lobby. The battle page is the main panel; the others are forms.
class MenuBottomPanel : public View {
public:
    using View::View;
    void SetMain(MenuMainPanel& main) { m_Main = &main; }
    void OpenPlane(MenuPanelIndexEnum panel);
    void ClosePlane();                    // closes the current page
    void OnTab(MenuPanelIndexEnum panel); // called when the button of this page is pressed
    void RefreshBottomBtn();
    MenuPanelIndexEnum CurrentPanel() const { return m_CurrentPanel; }
    Widget* GetBtnByFunctionId(FunctionEnum function) const; // the tab of the function; null: it has no tab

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
    void OnOpened() override;
    void OnClosed() override;
    void Update(float elapsed, float realElapsed) override;
    void CheckPopWindow();
    bool AnnounceLevel();
    MenuMainPanel* m_Main = nullptr;
    MenuBottomPanel* m_Bottom = nullptr;
};

}
