#pragma once

#include "platform/scene/Signal.h"
#include "tutorial/UXScriptDriver.h"

namespace client {

/// Decides which lesson runs, and when. Screens ask at fixed moments whether one begins; one runs at a time. That a
/// lesson is over is all that is remembered of it.
class UXScriptManager : public platform::Object {
public:
    /// Tests and pictures of screens show players who know the game.
    static inline bool areLessonsOff = false;

    void Init();
    /// Every frame.
    void Update();

    /// Begins the first lesson that fits the moment. Whether there was one.
    bool LookForAndStartScripts(game::UxScriptContext context);
    /// Whether one would begin.
    bool HasUpcomingScript(game::UxScriptContext context) const { return Peek(context) != 0; }
    void BeginUXScript(int scriptEtid);
    bool IsScriptActive() const { return driver != nullptr; }
    int ActiveScript() const { return driver ? driver->ScriptEtid() : 0; }

    void ForceCompleteCurrentScript();
    /// The player knows the game: all lessons are over for good.
    platform::Task<bool> SkipTutorial(bool preservePracticeMatches);
    platform::Task<void> CompleteAllScripts();
    platform::Task<void> CompleteAllScriptsInSeries(std::vector<std::string> seriesIds);

    platform::Signal<int> OnBeforeUXScriptBegin, OnBeforeUXScriptEnded, OnAfterUXScriptEnded;

private:
    int Peek(game::UxScriptContext context) const;
    bool CanStartUxScript(int scriptEtid) const;
    void OnScriptEnded(UXScriptDriver::End how);
    std::vector<int> Unfinished(const std::function<bool(const game::UxScriptComponent&)>& isWanted) const;

    std::map<game::UxScriptContext, std::vector<int>> scriptsByContext;
    std::shared_ptr<UXScriptDriver> driver;
    bool isOnBoard = false;  // the lesson began there, and ends with it
    std::string watchedTurn; // of the board that was asked for a lesson last
};

} // namespace client
