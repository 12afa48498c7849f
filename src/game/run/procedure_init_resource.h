#pragma once
#include "game/run/procedures.h"

namespace game {

// With all content in one file, as players have it. The run has opened that file already and would not have begun
// with a broken one; here it must also hold the lists that everything else is found by.
class ProcedureInitResource : public ProcedureBase {
public:
    const char* ProcedureName() const override { return "初始化资源流程"; }
    void OnEnter() override;
    void OnUpdate(float elapsed, float realElapsed) override;

private:
    bool m_IsInitResourceComplete = false;
};

}
