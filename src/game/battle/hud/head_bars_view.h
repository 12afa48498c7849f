#pragma once
#include "game/battle/hud/head_bars.h"
#include "game/ui/view.h"

namespace game {

// Draws the HP bars, armour points and numbers above the fighters. Hidden widgets are reused for new ones.
class HeadBarsView : public View {
public:
    using View::View;
    void Draw(HeadBars& heads); // call once per frame

private:
    void Bind() override;
    void OnClosed() override { HideAll(); }
    void HideAll(); // hides bars and numbers until Draw is called again
    Widget& Bar(size_t i);
    void Fly(const HeadBars::FlyingText& flyingText, Vec2 position);
    Vec2 FindFreePosition(Vec2 position, Vec2 size) const; // nearest free position beside or above other texts

    std::vector<Widget*> m_Bars;
    struct FlyTextItem {
        FlyTextTypeEnum Type;
        Widget* Item;
        Ref<TargetableObject> Owner;
        float Height = 0;    // metres above the owner's position
        Vec2 Position, Size; // centre and size of the space for the flying text; only valid while the text is visible
    };
    FlyTextItem* GetFreeText(FlyTextTypeEnum type); // null: too many texts are visible
    std::vector<FlyTextItem> m_Texts;
    int m_ReducePointIndex = 0;
};

}
