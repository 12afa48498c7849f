/*
 * Makes the enemy visible with an idle animation, then moves its object to z = -150 after 0.3
 * seconds. An object without a Troupemesh is moved too.
 */
#include "game/scene/shader_warm_up.h"

#include "game/battle/enemies/troupemesh.h"
#include "game/core/engine_names.h"

namespace game {

void PreDealShaderWarmUp::OnStart()
{
    if (auto* one = Object().Get<Troupemesh>()) {
        one->visible = true;
        one->PlayAnimation("ZB001_Idle_1");
        Log(engine::Level::Info, "MonsterGPU渲染");
    }
    m_Scope.After(0.3f, [this] {
        const Vec3 here = Object().LocalPosition();
        Object().SetLocalPosition({here.X, here.Y, -150});
        Log(engine::Level::Info, "处理shader.createGPUProgram耗时较高的问题1");
    });
}

}
