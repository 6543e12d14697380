#pragma once

#include "match/lobby/MatchList.h"
#include "match/lobby/MatchListItem.h"
#include "platform/draw/Text.h"
#include "ui/lists/ScrollingListView.h"

namespace client {

struct HomeEntry;
enum class MatchListRow;

/// The player's matches: first those with the player's turn, then what features offer, those that wait for the
/// opponent, and those that are over. The list follows every change and keeps its scroll position.
class MatchLobbyView : public platform::Component {
public:
    void Init(OpenMatch openMatch);
    int ActiveMatchCount() const { return activeMatches; }
    void ReloadMatches();

    static void Describe(platform::Description& d);

private:
    void OnEnabled() override;
    void OnFrame() override;
    void OnPaused(bool paused) override;
    /// Loads changed matches from the service.
    platform::Task<void> BeginReload(bool clearMissingMatches);
    /// Reloads the list in the next frame, once for several changes.
    platform::Task<void> ReloadSoon();
    platform::Task<void> LoadProfiles(std::vector<std::int64_t> opponents);
    static void AddEntry(ListItems& rows, MatchListRow place);
    /// Adds one low row that holds all visible entries of these places.
    static void AddLine(ListItems& rows, std::initializer_list<MatchListRow> places);
    void AddRows(ListItems& rows, const std::vector<Match>& matches, std::string headerKey, bool canBeCleared = false);
    ListItems ListOffers(int myTurns) const;
    static void UpdateListedCards(const ListItems& rows);
    platform::DetachedTask<void> BeginClearMatches();
    void LogMatchCountsOnce(const MatchList& list, const ListItems& offers);

    platform::Ref<ScrollingListMultiView> MatchListView;
    OpenMatch openMatch;
    std::shared_ptr<std::string> openMenuMatchId = std::make_shared<std::string>();
    std::vector<const HomeEntry*> entries; // entries of features that are shown
    platform::Seconds lastRefreshTime{0};
    bool isReloading = false, isOutdated = false, hasCounted = false;
    bool isPulled = false; // the list is pulled down, and was reloaded for it
    bool wasHeld = false;
    int activeMatches = 0;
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

/// Shown in place of active matches if there are none.
class MatchListEmpty : public ListCellItem {};
/// Fills the page if there is nothing else to play either.
class MatchListWelcome : public ListCellItem {};

/// A row that a feature adds to the matches.
class MatchListEntry : public ListCellItem {
public:
    static void Describe(platform::Description& d) { ListCellItem::Describe(d); }

private:
    void OnNewDataReceived() override;
    std::vector<std::string> shownLayouts;
};
/// A low row with several entries side by side.
class MatchListLine : public MatchListEntry {};

} // namespace client
