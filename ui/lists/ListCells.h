#pragma once

#include "platform/scene/Description.h"
#include "platform/widgets/RecyclingList.h"

namespace client {

class ListViewBase;

/// The data of a list cell. Each list derives its own.
struct ListCellData {
    virtual ~ListCellData() = default;
    /// Identifies the item when the list is filled again while it is visible. Items with an empty subject are never the
    /// same.
    virtual std::string Subject() const { return ""; }
    int CellIndex = 0; // index in the list, set by Populate
};
using ListItems = std::vector<std::shared_ptr<ListCellData>>;

/// A cell of a ScrollingListView or ScrollingListMultiView.
class ListCellItem : public platform::ListCell {
public:
    static void Describe(platform::Description& d) {
        ListCell::Describe(d);
        d.Optional<&ListCellItem::CellHeight>();
    }

    /// The size along the list; 0 for the template's own.
    float CellHeight = 0;

    /// Shows the item, unless the cell shows it already.
    void SetData(std::shared_ptr<ListCellData> item, ListViewBase& list);
    /// Updates the cell after a change inside its item.
    virtual void Refresh() {}

protected:
    virtual void OnNewDataReceived() {}
    template <class T> T& DataAs() const { return dynamic_cast<T&>(*data); }
    ListViewBase& ContainingView() const { return *containingView; }

private:
    friend ListViewBase;
    void RefreshCellView() override { Refresh(); }

    bool isOutdated = false; // its list was refreshed while it was hidden
    std::shared_ptr<ListCellData> data;
    platform::Ref<ListViewBase> containingView;
};

} // namespace client
