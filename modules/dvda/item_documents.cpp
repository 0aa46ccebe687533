/*
 * Instantiates the document template for five directory drivers, so that all its members are
 * compiled in this one place.
 */
#include "modules/dvda/item_documents.h"

namespace dvda {

template class CItemDocOf<dirvale::CDirvaleContainerDriver>;
template class CItemDocOf<dirvale::CDirvaleListDriver>;
template class CItemDocOf<dirvale::CDirvaleNickNameDriver>;
template class CItemDocOf<dirvale::CDirvaleServiceDriver>;
template class CItemDocOf<dirvale::CDirvaleUserDriver>;

} // namespace dvda
