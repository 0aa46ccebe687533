// The resources that have the same id in every new-service wizard. The pages are told the others.
#pragma once

#define IDD_NEW_NAME 166
#define IDD_NEW_SERVER 168
#define IDD_NEW_CREATE 170
#define IDD_NEW_DRIVE 176

#define IDS_NO_NAME 2
#define IDS_CREATE_SERVICE 3
#define IDS_NO_SERVER 5
#define IDS_NOT_SERVER_ADMINISTRATOR 6
#define IDS_NOT_GROUP_ADMINISTRATOR 11
#define IDS_CREATING 13
#define IDS_CREATED 14
