#pragma once
#include "game/ui/game_form.h"

namespace game {

enum class HPType { HeroHp, EliteHp, SkillHp };
struct HpShowData {};

// A separate form for health bars. Nothing opens it: the battle form draws the bars itself.
class HeadBarForm : public GameForm {
public:
    void ShowObjHp(int id, Vec3 worldPos, HPType hPType, float hpPro, float skillPro) {}
    void ShowHeadBar(int id, Vec3 worldPos, float value) {}
};

}
