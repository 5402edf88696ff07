#pragma once

#include <QStringList>

#include <vector>

// The targets that were followed, the latest first. Letter case does not count.
class TVisitedLinks {
public:
    bool Add(const QString& target); // false when it has been here before
    bool Contains(const QString& target) const;
    int MaxCount() const { return MaxCount_; }
    void SetMaxCount(int count);
    const QStringList& Targets() const { return Targets_; }

private:
    QStringList Targets_;
    int MaxCount_ = 50;
};

// The documents that were shown, the present one first.
class TDocumentHistory {
public:
    struct PositionObj {
        QString FileName;
        QString Title;
        int Type = 0;
        qint64 Position = 0;
        std::vector<QStringList> FormData;
    };

    // The entry of the document that was left is brought up to date. False when nothing is kept.
    bool Push(PositionObj left, PositionObj shown);
    bool Clear(); // false when it was empty
    int MaxCount() const { return MaxCount_; }
    void SetMaxCount(int count) { MaxCount_ = count; }
    const std::vector<PositionObj>& Entries() const { return Entries_; }

private:
    std::vector<PositionObj> Entries_;
    int MaxCount_ = 0;
};
