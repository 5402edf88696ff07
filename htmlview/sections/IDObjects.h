#pragma once

#include <QString>

#include <map>
#include <memory>
#include <vector>

class TIDNameList;
class TSectionList;

// Anything in a document that a link can jump to. When it goes, so do the names that lead to it.
class TIDObject {
public:
    TIDObject() = default;
    virtual ~TIDObject();
    TIDObject(const TIDObject&) = delete;
    TIDObject& operator=(const TIDObject&) = delete;

    virtual int TargetY() const = 0; // in the document

private:
    friend class TIDNameList;

    TIDNameList* Names_ = nullptr;
};

// A place in the text, told by its index in the source.
class TChPosObj final : public TIDObject {
public:
    TChPosObj(const TSectionList& document, int sourceIndex)
        : Document_(document), SourceIndex_(sourceIndex) {}

    int TargetY() const override;

private:
    const TSectionList& Document_;
    int SourceIndex_;
};

// The names of a document's targets. The last target registered under a name wins. The list outlives its
// targets.
class TIDNameList {
public:
    explicit TIDNameList(const TSectionList& document) : Document_(document) {}

    void AddObject(const QString& name, TIDObject& target);
    void AddChPos(const QString& name, int sourceIndex);
    TIDObject* Find(const QString& name) const; // in any letter case, if none is spelled so
    void Clear() { Entries_.clear(); }

private:
    friend class TIDObject;

    struct TEntry {
        QString Name;
        TIDObject* Target = nullptr;
        std::unique_ptr<TChPosObj> Place; // the target itself, when nothing else owns it
    };

    void Add(const QString& name, TIDObject& target, std::unique_ptr<TChPosObj> place);
    void Forget(const TIDObject& target);

    const TSectionList& Document_;
    std::map<QString, std::vector<TEntry>> Entries_; // by name in capitals, the latest last
};
