#pragma once
#include "game/run/procedures.h"

namespace game {

// Checks a game whose content is packed into one file, as players have it. The file itself was checked when the
// program started; here the lists that are needed to find all other content must exist in it.
class ProcedureInitResource : public ProcedureBase {
public:
    const char* ProcedureName() const override { return "初始化资源流程"; }
    void OnEnter() override;
    void OnUpdate(float elapsed, float realElapsed) override;

private:
    bool m_IsInitResourceComplete = false;
};

}
