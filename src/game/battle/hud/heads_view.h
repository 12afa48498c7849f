#pragma once
#include "game/battle/hud/fly_text_controller.h"
#include "game/ui/view.h"

namespace game {

class ActorHeads;

// Draws bars and numbers where the fighters are seen. Widgets are used again and again.
class HeadsView : public View {
public:
    using View::View;
    void Draw(ActorHeads& heads); // once a frame

private:
    void Closed() override;
    Widget& Bar(size_t i);
    void Fly(const FlyTextData& text, Vec2 place);

    std::vector<Widget*> m_Bars;
    struct FlyTextItem {
        FlyTextTypeEnum Type;
        Widget* Item;
    };
    std::vector<FlyTextItem> m_Texts;
    int m_ReducePointIndex = 0;
};

}
