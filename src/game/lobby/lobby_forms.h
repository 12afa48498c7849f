#pragma once
#include "game/ui/game_form.h"

#include <functional>

namespace game {

class IpadMaskForm : public GameForm {}; // defined by its XML file alone

class EmptyMaskForm : public GameForm {}; // invisible, blocks all touches

// A form with a moving background.
class BackplaneForm : public GameForm {
public:
    bool LoadComplete() const { return bool(At("bg3").Hosted()); }
    void SetScroll(bool scroll);
};

class ChapterSelectForm : public BackplaneForm {
    void Bind() override;
    void Refresh() override;
};

struct UICloudAnimEventArgs {
    enum { Open, Close } CloudAni; // Close: the clouds cover the screen
    std::function<void()> Callback;
};

class CloudAnimForm : public GameForm {
    void Bind() override;
    void OnOpened() override;
};

enum class MaskType { NONE, WAITAD, WAITPAY, USEARCHIVES, DOWNLOADARCHIVES, UPLOADARCHIVES };

// Covers the screen during a wait. It always closes after its time, in real time because the game may be paused.
class MaskForm : public GameForm {
public:
    void MaskControlShow(bool isShown, MaskType type, float waitHideTime = 20);

private:
    engine::Ref<engine::GameTimer> m_Timer;
};

void ShowWaitingMask(bool isShown, MaskType type = MaskType::NONE, float waitHideTime = 20);

}
