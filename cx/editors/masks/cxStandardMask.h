#pragma once

#include <QString>

#include <vector>

// One position of a standard mask.
struct TcxStandardMaskItem {
    enum TCharCase { Upper, Lower, Unchanged };

    QChar Class;   // the mask character of a place to type in; 0: a literal
    QChar Literal; // which stands there
    TCharCase Case = Unchanged;

    bool IsPlace() const { return !Class.isNull(); }
    bool IsOptional() const;
    bool Accepts(QChar& character) const; // puts it in the place's case
};

// An input mask of fixed positions, as "!99/99/0000;1;_": literals and places for characters of a class. Two
// fields may follow: whether literals belong to the value, and what an empty place shows.
class TcxStandardMask {
public:
    void SetMask(const QString& mask); // every text is a mask
    void Clear();

    int Count() const { return int(Items_.size()); }
    const TcxStandardMaskItem& operator[](int position) const { return Items_[position]; }
    QChar Blank() const { return Blank_; }

    QString EmptyMaskText() const;  // what an empty edit shows
    QString EmptyValueText() const; // and what it stores

    // The text in the mask, each character at the first position that takes it.
    QString SpreadText(const QString& text, bool useConverted) const;
    QString ValueText(const QString& maskedText) const; // what an edit stores for it

    bool Holds(const QString& text) const; // whether each character fits its position

    // Whether nothing is missing. Puts the characters in the case of their places.
    bool IsComplete(QString& maskedText) const;

private:
    void CompileItems(QStringView mask);
    bool ReadFields(QStringView fields);
    bool FillPlaces(const QString& text, bool useConverted, QString& result) const;
    bool PutAt(int position, QChar character, bool useConverted, QString& text) const;
    bool IsBlank(QChar character) const { return character == Blank_ || character == ' '; }

    std::vector<TcxStandardMaskItem> Items_;
    QChar Blank_ = '_';
    bool SaveLiterals_ = true;
};
