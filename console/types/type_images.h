// The pictures of the tree and the list.
#pragma once

#include "console/types/type_list.h"

namespace console {

/// A type has the same index in both lists.
class TypeImages {
public:
    /// Gives each type its index.
    explicit TypeImages(CTypeList& types);

    HIMAGELIST Small() const { return m_small.Get(); }
    HIMAGELIST Large() const { return m_large.Get(); }
    /// The console's own picture, for an object whose module is not installed.
    int WithoutModule(int32_t type) const;

private:
    int Add(const appfw::CBitmap& smallImage, const appfw::CBitmap& largeImage, int count);

    appfw::CImageList m_small;
    appfw::CImageList m_large;
    int m_firstDrawnType = 0;
};

/// The console's own name for a type whose module is not installed; empty when it has none.
std::string TypeNameWithoutModule(int32_t type);

} // namespace console
