/*
 * Numbers the two dialogs with which the layout check is tested.
 */
#pragma once

#define IDD_SOUND 1
#define IDD_FAULTY 2
