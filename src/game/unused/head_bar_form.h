#pragma once
#include "game/ui/game_form.h"

namespace game {

enum class HPType { HeroHp, EliteHp, SkillHp };
struct HpShowData {};

// A page of its own for bars. Nothing opens it: `HeadsView` draws them within the battle form.
class HeadBarForm : public GameForm {
public:
    void ShowObjHp(int id, Vec3 worldPos, HPType hPType, float hpPro, float skillPro) {}
    void ShowHeadBar(int id, Vec3 worldPos, float value) {}
};

}
