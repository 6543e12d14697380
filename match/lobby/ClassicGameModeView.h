#pragma once

#include "match/lobby/OpponentChoices.h"
#include "platform/draw/Image.h"
#include "platform/draw/Text.h"
#include "platform/widgets/Button.h"
#include "platform/widgets/TextField.h"
#include "ui/lists/ScrollingListView.h"
#include "ui/ScreenView.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

class PlayerProfilePic;

struct CreateMatchCellData : ListCellData {
    std::string Subject() const override { return Kind + std::to_string(PlayerId); }
    std::string Kind; // "random", "player", "practice" or "invite"
    std::int64_t PlayerId = 0;
    std::string Subtitle;
    std::function<void(const CreateMatchCellData&)> Select;
};

/// One way to begin a match: a random opponent, a given player, practice, or an invitation.
class CreateMatchCell : public ListCellItem {
public:
    static void Describe(platform::Description& d);

private:
    void OnNewDataReceived() override;
    void OnClicked() { DataAs<CreateMatchCellData>().Select(DataAs<CreateMatchCellData>()); }

    platform::Ref<StateSwitch> kind;
    platform::Ref<platform::Text> nameText, bodyText;
    platform::Ref<PlayerProfilePic> playerProfile;
};

/// Lists possible opponents for a classic match. They are chosen at random, but with the same random numbers all day,
/// so that the list rarely changes.
class ClassicGameModeView : public ScreenView {
public:
    static constexpr const char* ScreenId = "ClassicGameMode";

    void Init(BaseScene& scene, std::string id) override;
    void OnShowing(bool back) override;

    static void Describe(platform::Description& d);

private:
    platform::Task<void> UpdateListData();
    void AddRow(ListItems& rows, std::string kind, std::int64_t player = 0, std::string subtitle = {});
    void AddPlayers(ListItems& rows, const std::vector<OpponentChoice>& players);
    void Select(const CreateMatchCellData& chosen);

    // --- Search
    void OnSearchValueChanged(const std::string& text);
    void OnSearchSubmit();
    void OnCloseSearchResults();
    platform::Task<void> BeginSearch(std::string term);
    void ResetSearchField();

    platform::Ref<platform::Text> headerText;
    platform::Ref<platform::Image> headerIcon;
    platform::Ref<ScrollingListView> Rows;
    platform::Ref<platform::TextField> searchInputField;
    platform::Ref<platform::Button> searchButton, closeSearchButton;
    platform::Ref<platform::Node> loadingState;
    platform::Ref<platform::Text> searchErrorState;
    std::string lastSearchTerm;
    int latestRequestNumber = 0; // number of the last request; responses to earlier ones are dropped
};

} // namespace client
