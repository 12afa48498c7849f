#pragma once
#include "game/ui/view.h"

namespace game {

// A panel of a form that stays hidden until Open is called.
class PopPanel : public View {
public:
    using View::View;
    void Open()
    {
        SetVisible(true);
        Root().Play("OpenAni");
        InvalidateAsNew();
    }

private:
    void OnOpened() override { SetVisible(false); }
};

}
