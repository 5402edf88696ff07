#pragma once

#include "Attributes.h"
#include "StyleProperties.h"
#include "WinControls.h"

#include <map>
#include <span>

class TSection;
class TSectionList;

// Takes the focus for a link. It lies outside of the view.
class ThtTabcontrol final : public TWinControl {
    Q_OBJECT

public:
    bool TakesStrayFocus() const override { return false; }
    bool ReachedByKey() const { return ReachedByKey_; }

protected:
    void CMEnter(TMessage& message) override;
    void WMGetDlgCode(TMessage& message) override;

private:
    bool ReachedByKey_ = false;
};

// Characters of a text that look alike, and belong to the same link if any.
class TFontObj {
public:
    TFontObj(TSection& section, int startPos, const TProperties& style);
    ~TFontObj(); // leaves the document's links
    TFontObj(const TFontObj&) = delete;
    TFontObj& operator=(const TFontObj&) = delete;

    TSection& Section;
    int StartPos; // of its first character in the section's text
    QString Title;
    TAlignCode VAlign = acNone; // or acSub, acSuper

    void SetStyle(const TProperties& style);
    const TMyFont& RunFont() const { return *Font_; }
    int LineHeight() const { return Font_->TextHeight + Font_->ExternalLeading; }
    int TextHeight() const { return Font_->TextHeight; }
    int Descent() const { return Font_->Descent; }
    int Shift() const; // downwards, of its letters
    int Overhang() const { return Font_->Style().testFlag(fsItalic) ? Font_->TextHeight / 10 : 0; }

    // The link, if any
    const TUrlTarget& Target() const { return Target_; }
    bool IsLink() const { return Target_.IsLink(); }
    QString GetURL() const { return Target_.Url; }
    void SetLink(const TUrlTarget& target, const TProperties& style); // joins the document's links
    void EndLink();

    bool Visited() const { return Visited_; }
    void SetVisited(bool visited);
    void SetHover(bool hover);
    bool Active() const { return Active_; } // it has the focus
    void SetActive(bool active) { Active_ = active; }

private:
    void ChooseFont();

    TFontRef Font_;
    TUrlTarget Target_;
    std::unique_ptr<TFontInfoArray> Looks_;
    bool Visited_ = false;
    bool Hover_ = false;
    bool Active_ = false;
};

// The links of a document. A link that takes several fonts has a run for each; they follow each other here.
class TLinkList {
public:
    explicit TLinkList(TSectionList& document) : Document_(document) {}
    ~TLinkList();

    const std::vector<TFontObj*>& Runs() const { return Runs_; }
    void Add(TFontObj& run);
    void Remove(TFontObj& run);
    void Clear();

    std::span<TFontObj* const> RunsOf(int linkNumber) const;
    void SetHover(int linkNumber, bool hover);

    // What the Tab key reaches: made when the user first presses that key, or clicks the link. Null when
    // there are too many links.
    ThtTabcontrol* TabStopOf(int linkNumber);
    void DetachTabStops();

private:
    struct TByNumber {
        bool operator()(const TFontObj* run, int number) const { return run->Target().LinkNumber < number; }
        bool operator()(int number, const TFontObj* run) const { return number < run->Target().LinkNumber; }
    };

    void Activate(int linkNumber, bool active);

    TSectionList& Document_;
    std::vector<TFontObj*> Runs_;                  // in the order of the text, which is that of their numbers
    std::map<int, Owned<ThtTabcontrol>> TabStops_; // by link number
};
