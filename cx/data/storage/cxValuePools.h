#pragma once

#include "Variant.h"

#include <memory>
#include <vector>

// Something that a record owns: it dies with the record, or when the value is overwritten.
class TcxRecordObject {
public:
    virtual ~TcxRecordObject() = default;
};

// Values that don't fit into the fixed bytes of a record. The record keeps a handle instead; 0 is none.
template <class T>
class TcxValuePool {
public:
    quint32 Add(T item) {
        if (Free_.empty()) {
            Items_.push_back(std::move(item));
            return quint32(Items_.size());
        }
        const quint32 handle = Free_.back();
        Free_.pop_back();
        Items_[handle - 1] = std::move(item);
        return handle;
    }
    // The object is taken out first: its destructor may come back here.
    void Remove(quint32 handle) {
        T gone = std::move(Items_[handle - 1]);
        Items_[handle - 1] = T();
        Free_.push_back(handle);
    }
    T& operator[](quint32 handle) { return Items_[handle - 1]; }
    const T& operator[](quint32 handle) const { return Items_[handle - 1]; }

private:
    std::vector<T> Items_;
    std::vector<quint32> Free_;
};

struct TcxValuePools {
    TcxValuePool<QString> Texts;
    TcxValuePool<TVariant> Variants;
    TcxValuePool<TDecimal> Decimals;
    TcxValuePool<std::unique_ptr<TcxRecordObject>> Objects;
};
