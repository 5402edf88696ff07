#pragma once

#include <QString>

#include <random>
#include <vector>

// What both tables hold: ours and that of Qt.

enum TColumn { Number, Text, Money, Day, Flag, ColumnCount };

struct TRecord {
    QString Text;
    qint64 Money;
    double Day;
    int Number;
    bool Flag;
};

// Each call makes texts of its own, as reading them from a file would.
inline std::vector<TRecord> MakeRecords(int count) {
    std::mt19937 random(1);
    std::vector<TRecord> result(static_cast<size_t>(count));
    for (TRecord& record : result) {
        QString text(6 + random() % 5, Qt::Uninitialized);
        for (QChar& c : text)
            c = QChar('a' + int(random() % 26));
        record = {text, qint64(random() % 10'000'000), 40000.0 + random() % 3000, int(random() % 1000),
                  random() % 2 == 0};
    }
    return result;
}
