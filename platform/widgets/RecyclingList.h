#pragma once

#include "platform/widgets/ScrollView.h"

namespace platform {

class RecyclingList;

/// The base of a RecyclingList's cells and their templates.
class ListCell : public Component {
public:
    static void Describe(Description& d);

    /// Cells with the same identifier can be reused for each other. Copies inherit it from their template.
    std::string cellIdentifier;
    int dataIndex = -1, cellIndex = -1;

    /// Called when the cell's data has changed.
    virtual void RefreshCellView() {}
    /// Called when the cell has left the viewport. It may then be reused for other data.
    virtual void OnRecycled() {}
};

/// The data of a RecyclingList, which requests sizes once per reload and cells as they come into sight.
class ListDataSource {
public:
    virtual ~ListDataSource() = default;
    virtual int GetNumberOfCells(RecyclingList& list) = 0;
    /// Returns the size along the list.
    virtual float GetCellViewSize(RecyclingList& list, int dataIndex) = 0;
    /// Usually fills and returns `list.GetCellView(template)`.
    virtual ListCell* GetCellView(RecyclingList& list, int dataIndex, int cellIndex) = 0;
};

/// Aligns a point of a cell with a point of the viewport; both offsets are shares from the beginning, 0 to 1.
struct ListJump {
    float scrollerOffset = 0, cellOffset = 0;
    bool useSpacing = true; ///< the spacing after the cell counts as a part of it
    Timing timing;
};

/// A list of any length that holds cells only for what is in sight. Positions are units from its beginning.
class RecyclingList : public Component {
public:
    static void Describe(Description& d);

    bool horizontal = false;
    float spacing = 0;
    float paddingBefore = 0, paddingAfter = 0;
    bool looping = false;  ///< like the fields above, applies from the next reload on
    bool snapping = false; ///< the list comes to rest with a cell in the middle
    float snapSpeedThreshold = 300;
    Seconds snapTime{.3};

    /// The caller owns the source. The list drops it when `owner` is destroyed.
    template <class Source> void SetDataSource(Source& newSource) { SetDataSource(&newSource, newSource); }
    void SetDataSource(ListDataSource* newSource, const Object& owner);

    /// Requests all data again, and scrolls: 0 shows the beginning, 1 the end.
    void ReloadData(float scrollPositionFactor = 0);
    /// Returns a free cell of this template, or a new copy.
    ListCell& GetCellView(const ListCell& cellTemplate);
    /// Returns the visible cell with this data; null if it is out of sight.
    ListCell* GetCellViewAtDataIndex(int dataIndex) const;
    std::vector<ListCell*> VisibleCells() const;
    void RefreshVisibleCells();

    int NumberOfCells() const { return int(cellStarts.size()) - 1; }
    /// Scrolls to a cell. The returned tween ends when the list arrives there, or when the player drags the list.
    Tween JumpToDataIndex(int dataIndex, ListJump jump = {});
    /// Returns the position at which such a jump ends.
    float ScrollPositionOf(int dataIndex, const ListJump& jump);
    /// Scroll until a cell is centred: the one nearest to the middle, or the given one.
    void Snap();
    void SnapTo(int dataIndex);
    /// Returns the data index of the cell in the middle; -1 in an empty list.
    int MiddleDataIndex();

    /// May lie beyond the ends while a finger pulls the list there.
    float ScrollPosition();
    /// Clamps the position to the ends of the list, unless the list is looping.
    void SetScrollPosition(float position);
    /// Returns the maximum scroll position.
    float ScrollSize();
    float ViewportSize();
    float GetScrollPositionForDataIndex(int dataIndex) const;
    float Speed();

    ScrollView& GetScrollView();
    Signal<> scrolled;

private:
    struct VisibleCell {
        long virtualIndex; // number of the cell; in a looping list it continues from round to round
        Ref<ListCell> cell;
    };
    void OnCreated() override;
    void OnLateFrame() override;
    void OnResized() override;

    void MoveContentTo(float position);
    void OnScrolled();
    void FillViewport();
    void ShowCell(long virtualIndex);
    void Recycle(const VisibleCell& cell);
    long VirtualIndexAt(float position) const;
    float StartOf(long virtualIndex) const;
    int DataIndexOf(long virtualIndex) const;

    Ref<ScrollView> scroll;
    Ref<const Object> sourceOwner;
    ListDataSource* source = nullptr;
    std::vector<double> cellStarts{0}; // start of each cell, then the end of the last one
    float contentLength = 0;
    float updatedPosition = 0;
    std::vector<VisibleCell> visibleCells; // in the order of the list
    std::unordered_map<std::string, std::vector<Ref<ListCell>>> freeCells;
    long updateCalls = 0;
    int requestedIndex = -1; // data index that the source is being asked for
    Tween jumpTween;
    std::function<void()> repeatJump; // repeats the last jump when the list is resized, in case it had no size then
    float jumpPosition = 0;
};

} // namespace platform
