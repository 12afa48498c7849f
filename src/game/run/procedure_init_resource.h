#pragma once
#include "game/run/procedures.h"

namespace game {

// Checks the game's content if it is packed into one file, as in the version for players. The file itself was checked
// when the program started. This procedure checks that it contains the lists needed to find all other content.
class ProcedureInitResource : public ProcedureBase {
public:
    const char* ProcedureName() const override { return "初始化资源流程"; }
    void OnEnter() override;
    void OnUpdate(float elapsed, float realElapsed) override;

private:
    bool m_IsInitResourceComplete = false;
};

}
