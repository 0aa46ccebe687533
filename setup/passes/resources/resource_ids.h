// The ids of GUISETUPR. Every translation keeps them.
#pragma once

#define IDS_NOT_ADMINISTRATOR 36
#define IDS_RESTART_PENDING 37
#define IDS_WRONG_PATCH 38
#define IDS_NOT_STAGED 39
#define IDS_NOT_REGISTERED 40

#define IDI_SETUP 1

#define IDD_STATUS 1800
#define IDD_WELCOME 2000
#define IDD_RESTART 2100
#define IDC_VERSION 2001
#define IDC_PASS_HELP 2002
#define IDC_KIND_OF_SETUP 2003
