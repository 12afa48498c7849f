#pragma once
#include "engine/app/app.h"
#include "game/core/engine_names.h"
#include "game/core/enums/modes.h"

#include <functional>
#include <optional>
#include <string>
#include <vector>

// The game's main states, called procedures: start, lobby, battle and the changes between them.
namespace game {

class ProcedureBase : public engine::Procedure {
public:
    virtual const char* ProcedureName() const = 0; // returns the procedure's name for the log
    void OnEnter() override;

protected:
    // Shows on the launch page why the start failed. The player can try again there.
    void FailStart(const std::vector<std::string>& reasons);
    // Runs `work` until this procedure is left. An exception in it is handled like an exception in the procedure.
    void RunRoutine(std::function<Routine()> work);
};

// ---- The start

class ProcedureLaunch : public ProcedureBase {
public:
    const char* ProcedureName() const override { return "启动流程"; }
    void OnEnter() override;
    void OnUpdate(float elapsed, float realElapsed) override;

private:
    bool isGetWebTime = false;
};

class ProcedureSplash : public ProcedureBase {
public:
    const char* ProcedureName() const override { return "闪屏流程"; }
    void OnUpdate(float elapsed, float realElapsed) override;
};

// Information from the version server. If the update fails, the game starts with its current content.
struct VersionInfo {
    bool ForceGameUpdate = false;
    std::string LatestGameVersion;
    int InternalResourceVersion = 0;
    std::string GameResourceUpdateUrl;
    int VersionListLength = 0, VersionListHashCode = 0, VersionListZipLength = 0, VersionListZipHashCode = 0;

    void Fields(Archive& a);
};

class ProcedureCheckVersion : public ProcedureBase {
public:
    const char* ProcedureName() const override { return "热更新：版本检测流程"; }
    void OnEnter() override;

private:
    Routine RequestVersion(bool& isDone);
};

class ProcedureCheckResource : public ProcedureBase {
public:
    const char* ProcedureName() const override { return "热更新:检查资源流程"; }
    void OnEnter() override;
};

class ProcedureUpdateResource : public ProcedureBase {
public:
    const char* ProcedureName() const override { return "热更新：更新资源流程"; }
    void OnEnter() override;
};

class ProcedurePreload : public ProcedureBase {
public:
    const char* ProcedureName() const override { return "预加载流程"; }
    void OnEnter() override;

private:
    Routine Load();
    Routine LoadPictures();
};

class ProcedurePrepare : public ProcedureBase {
public:
    const char* ProcedureName() const override { return "准备流程"; }
    void OnEnter() override;
    void OnUpdate(float elapsed, float realElapsed) override;

private:
    void PreloadUI();
    std::optional<LoadGate> m_Gate;
};

class ProcedureChangeScenePrepareToMenu : public ProcedureBase {
public:
    const char* ProcedureName() const override { return "从准备到主页过渡流程"; }
    void OnEnter() override;
};

// ---- Lobby and battle

class ProcedureMenu : public ProcedureBase {
public:
    const char* ProcedureName() const override { return "主页流程"; }
    void OnEnter() override;
    void OnUpdate(float elapsed, float realElapsed) override;
    void OnLeave(bool isShutdown) override;

private:
    void OpenUiForms();
    void OpenUIForm();
    void OnMenuFormOpened();
    void ShowReconnectTips();
    void ReportInterruptedBattle(); // informs the player that the program ended during the last battle
    void PrepareEnter(BattleModeEnum mode);

    void EnterFirstBattle();

    bool m_EnterBattle = false; // true: the scene's settings are loaded, the next update leaves the lobby
    int m_PressCount = 0;       // number of presses on battle buttons; a request from an earlier press is ignored
};

class ProcedureChangeSceneMenuToBattle : public ProcedureBase {
public:
    const char* ProcedureName() const override { return "从主页切换战斗过渡流程"; }
    void OnEnter() override;
    void OnLeave(bool isShutdown) override;
};

class ProcedureBattle : public ProcedureBase {
public:
    const char* ProcedureName() const override { return "战斗流程"; }
    void OnEnter() override;
    void OnUpdate(float elapsed, float realElapsed) override;
    void OnLeave(bool isShutdown) override;

private:
    void SetInFight(bool isInFight);
    bool m_IsInFight = false;
};

class ProcedureChangeSceneBattleToMenu : public ProcedureBase {
public:
    const char* ProcedureName() const override { return "从战斗回到主页过渡流程"; }
    void OnEnter() override;
    void OnLeave(bool isShutdown) override;
};

void StartProcedures(engine::App& app);

}
