#pragma once

#include "platform/widgets/ScrollView.h"

namespace platform {

class RecyclingList;

/// The base of a RecyclingList's cells and their templates.
class ListCell : public Component {
public:
    static void Describe(Description& d);

    /// Identifies the cell's template. The list reuses a cell only for a template with the same identifier.
    std::string cellIdentifier;
    int dataIndex = -1, cellIndex = -1;

    /// Updates the cell from its data. RefreshVisibleCells() calls this for each visible cell.
    virtual void RefreshCellView() {}
    /// Called when the cell has left the viewport, or when the list is reloaded. The cell may then be reused for other
    /// data.
    virtual void OnRecycled() {}
};

/// The data of a RecyclingList. The list requests the sizes of all cells once per reload, and each cell when it becomes
/// visible.
class ListDataSource {
public:
    virtual ~ListDataSource() = default;
    virtual int GetNumberOfCells(RecyclingList& list) = 0;
    /// Returns the height of the cell, or its width in a horizontal list.
    virtual float GetCellViewSize(RecyclingList& list, int dataIndex) = 0;
    /// Returns a cell that shows the data. Most sources fill and return `list.GetCellView(template)`.
    virtual ListCell* GetCellView(RecyclingList& list, int dataIndex, int cellIndex) = 0;
};

/// Aligns a point of a cell with a point of the viewport. Both offsets are fractions: 0 is the beginning of the cell or
/// viewport, 1 is its end.
struct ListJump {
    float scrollerOffset = 0, cellOffset = 0;
    bool useSpacing = true; ///< counts the spacing after the cell as a part of the cell
    Timing timing;
};

/// A list of any length that has cells only for its visible part. Positions are distances from the beginning of the
/// list.
class RecyclingList : public Component {
public:
    static void Describe(Description& d);

    bool horizontal = false;
    float spacing = 0;
    float paddingBefore = 0, paddingAfter = 0;
    /// Whether the first cell follows the last one. A change applies from the next ReloadData() on.
    bool looping = false;
    bool snapping = false; ///< the list comes to rest with a cell in the middle
    float snapSpeedThreshold = 300;
    Seconds snapTime{.3};

    /// Sets the object that provides the cells. The list uses this source until `owner` is destroyed. Without `owner`,
    /// the source itself is the owner.
    template <class Source> void SetDataSource(Source& newSource) { SetDataSource(&newSource, newSource); }
    void SetDataSource(ListDataSource* newSource, const Object& owner);

    /// Requests all data again, and scrolls. A `scrollPositionFactor` of 0 shows the beginning of the list, 1 shows the
    /// end.
    void ReloadData(float scrollPositionFactor = 0);
    /// Returns an unused cell of this template, or a new copy of the template.
    ListCell& GetCellView(const ListCell& cellTemplate);
    /// Returns the visible cell with this data; null if it is out of sight.
    ListCell* GetCellViewAtDataIndex(int dataIndex) const;
    std::vector<ListCell*> VisibleCells() const;
    void RefreshVisibleCells();

    int NumberOfCells() const { return int(cellStarts.size()) - 1; }
    /// Scrolls to a cell. The returned tween ends when the list arrives there, or when the player drags the list.
    Tween JumpToDataIndex(int dataIndex, ListJump jump = {});
    /// Returns the scroll position at which JumpToDataIndex() ends with the same arguments.
    float ScrollPositionOf(int dataIndex, const ListJump& jump);
    /// Scrolls until the cell nearest to the middle of the viewport is exactly in the middle.
    void Snap();
    /// Scrolls until this cell is in the middle of the viewport.
    void SnapTo(int dataIndex);
    /// Returns the data index of the cell in the middle; -1 in an empty list.
    int MiddleDataIndex();

    /// Returns the scroll position. While the player pulls the list past an end, it is outside the range from 0 to
    /// ScrollSize().
    float ScrollPosition();
    /// Scrolls to this position without animation. Clamps it to the ends of the list, unless the list is looping.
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
        /// Index of the cell. In a looping list, it continues beyond the data: with five items, the cells 0, 5 and 10
        /// all show the first one.
        long virtualIndex;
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
    int requestedIndex = -1; // index of the item for which the data source is creating a cell; otherwise -1
    Tween jumpTween;
    /// Repeats the last jump, whose target position depends on the size of the list. Called when the list is resized,
    /// unless it has been scrolled since the jump.
    std::function<void()> repeatJump;
    float jumpPosition = 0;
};

} // namespace platform
