#pragma once
#include "game/battle/hud/actor_heads.h"
#include "game/ui/view.h"

namespace game {

// Draws bars and numbers where the fighters are seen. Widgets are used again and again.
class HeadsView : public View {
public:
    using View::View;
    void Draw(ActorHeads& heads); // once a frame

private:
    void Bind() override;
    void Closed() override { HideAll(); }
    void HideAll(); // until the next drawing
    Widget& Bar(size_t i);
    void Fly(const ActorHeads::Flying& flying, Vec2 place);
    Vec2 FindRoom(Vec2 place, Vec2 size) const; // there, or beside and above the texts that stand there

    std::vector<Widget*> m_Bars;
    struct FlyTextItem {
        FlyTextTypeEnum Type;
        Widget* Item;
        Ref<TargetableObject> Owner;
        float Height = 0; // above it
        Vec2 Place, Size; // while it can be read
    };
    FlyTextItem* TakeText(FlyTextTypeEnum type); // none: enough are flying
    std::vector<FlyTextItem> m_Texts;
    int m_ReducePointIndex = 0;
};

}
