#pragma once

#include "match/lobby/MatchList.h"
#include "match/lobby/MatchListItem.h"
#include "platform/draw/Text.h"
#include "ui/lists/ScrollingListView.h"

namespace client {

struct HomeEntry;
enum class MatchListRow;

class MatchLobbyView : public platform::Component {
public:
    void Init(OpenMatch openMatch);
    int ActiveMatchCount() const { return activeMatchCount; }
    void ReloadMatches();

    static void Describe(platform::Description& d);

private:
    void OnEnabled() override;
    void OnFrame() override;
    void OnPaused(bool paused) override;
    /// Loads the matches from the service, then handles automatic invitations to matches. With `clearMissingMatches`,
    /// shows a loading screen, and also removes matches that the service no longer has.
    platform::Task<void> BeginReload(bool clearMissingMatches);
    /// Reloads the list in the next frame, or when the player stops touching the screen. Several calls in one frame
    /// cause a single reload.
    platform::Task<void> ReloadNextFrame();
    platform::Task<void> LoadProfiles(std::vector<std::int64_t> opponents);
    static void AddEntry(ListItems& rows, MatchListRow place);
    /// Adds one row, less tall than the others, that contains the visible entries of all `places`.
    static void AddCompactRow(ListItems& rows, std::initializer_list<MatchListRow> places);
    void AddRows(ListItems& rows, const std::vector<Match>& matches, std::string headerKey, bool canBeCleared = false);
    ListItems ListSuggestions(int myTurns) const;
    static void UpdateListedCards(const ListItems& rows);
    platform::DetachedTask<void> BeginClearMatches();
    void LogMatchCountsOnce(const MatchList& list, const ListItems& suggestions);

    platform::Ref<ScrollingListMultiView> MatchListView;
    OpenMatch openMatch;
    std::shared_ptr<std::string> openMenuMatchId = std::make_shared<std::string>();
    std::vector<const HomeEntry*> entries; // the visible entries that features have added to the list
    platform::Seconds lastRefreshTime{0};
    bool isReloading = false, isOutdated = false, hasLoggedCounts = false;
    bool isPulled = false; // whether the current pull on the list has already started a refresh
    bool wasTouched = false;
    int activeMatchCount = 0;
};

class MatchListHeader : public ListCellItem {
public:
    static void Describe(platform::Description& d);

private:
    void OnNewDataReceived() override;
    void OnTrashClicked();
    platform::Ref<platform::Text> HeaderText;
    platform::Ref<platform::Node> trashButton;
};

/// Shown instead of active matches if there are none.
class MatchListEmpty : public ListCellItem {};
/// Shown if the player has no matches and there are no suggestions either.
class MatchListWelcome : public ListCellItem {};

/// A row that a feature adds to the list of matches.
class MatchListEntry : public ListCellItem {
public:
    static void Describe(platform::Description& d) { ListCellItem::Describe(d); }

private:
    void OnNewDataReceived() override;
    std::vector<std::string> shownLayouts;
};
/// A row that contains several entries side by side. It is less tall than a MatchListEntry.
class MatchListCompactRow : public MatchListEntry {};

} // namespace client
