#pragma once

#include "ListItems.h"
#include "StandardImageLists.h"

#include <array>

class TcxNavigatorControlButtons;

// In the order in which they stand. Handlers and custom pictures know the numbers.
enum TcxNavigatorButtonIndex {
    nbFirst,
    nbPriorPage,
    nbPrior,
    nbNext,
    nbNextPage,
    nbLast,
    nbInsert,
    nbDelete,
    nbEdit,
    nbPost,
    nbCancel,
    nbRefresh,
    nbSaveBookmark,
    nbGotoBookmark,
    nbFilter,
};
inline constexpr int NavigatorButtonCount = nbFilter + 1;

// Whose records the buttons lead through and change.
class IcxNavigator {
public:
    virtual bool IsBOF() const = 0;
    virtual bool IsEOF() const = 0;
    virtual bool CanInsert() const = 0;
    virtual bool CanDelete() const = 0;
    virtual bool CanEdit() const = 0;
    virtual bool IsEditing() const = 0;
    virtual bool IsBookmarkAvailable() const = 0;
    virtual bool CanFilter() const { return true; }

    virtual void DoAction(TcxNavigatorButtonIndex button) = 0;

protected:
    ~IcxNavigator() = default;
};

// How one button of a navigator looks, and what it does.
class TcxNavigatorButton : public TPersistent {
    Q_OBJECT
    Q_PROPERTY(bool Enabled READ Enabled WRITE SetEnabled)
    Q_PROPERTY(QString Hint MEMBER Hint)
    Q_PROPERTY(int ImageIndex READ ImageIndex WRITE SetImageIndex)
    Q_PROPERTY(bool Visible READ Visible WRITE SetVisible)
    Q_PROPERTY(TNotifyEvent OnClick MEMBER OnClick)

public:
    void Create(TcxNavigatorControlButtons* buttons, TcxNavigatorButtonIndex index);
    void Assign(const TPersistent* source) override;
    TPersistent* GetOwner() const override;

    TcxNavigatorButtonIndex ButtonIndex() const { return Index_; }
    bool Enabled() const { return Enabled_; }
    void SetEnabled(bool enabled) { Change(Enabled_, enabled); }
    bool IsEnabledNow() const; // and the navigator has something for it to do
    bool Visible() const { return Visible_; }
    void SetVisible(bool visible);
    QString Hint; // empty: the usual one
    QString GetHintText() const;

    int ImageIndex() const { return ImageIndex_; } // in the custom pictures; -1: the usual one
    void SetImageIndex(int index) { Change(ImageIndex_, index); }
    TSize ImageSize() const;
    void DrawImage(TCanvas& canvas, TPoint point, bool enabled) const;

    void Click();

    TNotifyEvent OnClick; // instead of what the button does

private:
    struct TImage {
        const TCustomImageList& List;
        int Index;
    };
    TImage Image() const;

    template <class T>
    void Change(T& field, T value) {
        if (std::exchange(field, value) != value && Visible_)
            TellOfChange();
    }
    void TellOfChange() const;

    TcxNavigatorControlButtons* Buttons_ = nullptr;
    TcxNavigatorButtonIndex Index_ = nbFirst;
    bool Enabled_ = true;
    bool Visible_ = true;
    int ImageIndex_ = -1;
};

using TcxNavigatorButtonClickEvent = TEvent<QObject*, int, bool&>;

// The buttons of a navigator, as forms set them.
class TcxNavigatorControlButtons : public TPersistent {
    Q_OBJECT
    Q_PROPERTY(bool ConfirmDelete MEMBER ConfirmDelete)
    Q_PROPERTY(TImageList* Images READ Images WRITE SetImages)
    Q_PROPERTY(TcxNavigatorButton* First READ First)
    Q_PROPERTY(TcxNavigatorButton* PriorPage READ PriorPage)
    Q_PROPERTY(TcxNavigatorButton* Prior READ Prior)
    Q_PROPERTY(TcxNavigatorButton* Next READ Next)
    Q_PROPERTY(TcxNavigatorButton* NextPage READ NextPage)
    Q_PROPERTY(TcxNavigatorButton* Last READ Last)
    Q_PROPERTY(TcxNavigatorButton* Insert READ Insert)
    Q_PROPERTY(TcxNavigatorButton* Delete READ Delete)
    Q_PROPERTY(TcxNavigatorButton* Edit READ Edit)
    Q_PROPERTY(TcxNavigatorButton* Post READ Post)
    Q_PROPERTY(TcxNavigatorButton* Cancel READ Cancel)
    Q_PROPERTY(TcxNavigatorButton* Refresh READ Refresh)
    Q_PROPERTY(TcxNavigatorButton* SaveBookmark READ SaveBookmark)
    Q_PROPERTY(TcxNavigatorButton* GotoBookmark READ GotoBookmark)
    Q_PROPERTY(TcxNavigatorButton* Filter READ Filter)

public:
    void Create(TPersistent* owner, IcxNavigator* navigator); // null: there is nothing to do
    void Assign(const TPersistent* source) override;
    TPersistent* GetOwner() const override { return Owner_; }

    TcxNavigatorButton* ButtonAt(int index) const { return ListItem(Buttons_, index).get(); }
    TcxNavigatorButton* First() const { return ButtonAt(nbFirst); }
    TcxNavigatorButton* PriorPage() const { return ButtonAt(nbPriorPage); }
    TcxNavigatorButton* Prior() const { return ButtonAt(nbPrior); }
    TcxNavigatorButton* Next() const { return ButtonAt(nbNext); }
    TcxNavigatorButton* NextPage() const { return ButtonAt(nbNextPage); }
    TcxNavigatorButton* Last() const { return ButtonAt(nbLast); }
    TcxNavigatorButton* Insert() const { return ButtonAt(nbInsert); }
    TcxNavigatorButton* Delete() const { return ButtonAt(nbDelete); }
    TcxNavigatorButton* Edit() const { return ButtonAt(nbEdit); }
    TcxNavigatorButton* Post() const { return ButtonAt(nbPost); }
    TcxNavigatorButton* Cancel() const { return ButtonAt(nbCancel); }
    TcxNavigatorButton* Refresh() const { return ButtonAt(nbRefresh); }
    TcxNavigatorButton* SaveBookmark() const { return ButtonAt(nbSaveBookmark); }
    TcxNavigatorButton* GotoBookmark() const { return ButtonAt(nbGotoBookmark); }
    TcxNavigatorButton* Filter() const { return ButtonAt(nbFilter); }

    TImageList* Images() const { return static_cast<TImageList*>(Images_.List()); }
    void SetImages(TImageList* images);

    bool ConfirmDelete = true; // asked by the code that deletes
    TcxNavigatorButtonClickEvent OnButtonClick;
    TEvent<> OnChange; // the buttons look different now

private:
    friend class TcxNavigatorButton;

    bool HasWorkFor(TcxNavigatorButtonIndex index) const;
    void DoButtonClick(TcxNavigatorButtonIndex index);

    TPersistent* Owner_ = nullptr;
    IcxNavigator* Navigator_ = nullptr;
    std::array<Owned<TcxNavigatorButton>, NavigatorButtonCount> Buttons_;
    TChangeLink Images_;
};
