#pragma once
#include "game/ui/game_form.h"

#include <functional>

namespace game {

class IpadMaskForm : public GameForm {}; // the package says all

class EmptyMaskForm : public GameForm {}; // takes all touches, and shows nothing

// Before a backdrop that drifts.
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
    enum { Open, Close } CloudAni; // Close: they cover the screen
    std::function<void()> Callback;
};

class CloudAnimForm : public GameForm {
    void Bind() override;
    void Opened() override;
};

enum class MaskType { NONE, WAITAD, WAITPAY, USEARCHIVES, DOWNLOADARCHIVES, UPLOADARCHIVES };

// The waiting cover. It goes by itself after its time, whatever it waited for; real time, for the game may be paused.
class MaskForm : public GameForm {
public:
    void MaskControlShow(bool isShown, MaskType type, float waitHideTime = 20);

private:
    engine::Ref<engine::GameTimer> m_Timer;
};

void ShowWaitingMask(bool isShown, MaskType type = MaskType::NONE, float waitHideTime = 20);

}
