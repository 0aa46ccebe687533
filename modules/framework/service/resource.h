// The resources that every service module receives from the framework. Its own must keep clear of these ids.
#pragma once

#define IDS_RUNNING 16
#define IDS_STOPPED 17
#define IDS_INITIALIZING 18
#define IDS_CRASHING 19
#define IDS_INCONSISTENT 20
#define IDS_SERVICE 21
#define IDS_NEVER_STARTED 22
#define IDS_NO_SESSIONS 23
#define IDS_SESSIONS 24
#define IDS_UNWORDED_ERROR 2100
#define IDS_PARTLY_READ 2101

// The name of a type of service is IDS_FIRST_TYPE plus its program category, with three exceptions.
#define IDS_FIRST_TYPE 2000
#define IDS_TYPE_1986 2044
#define IDS_TYPE_ASSISTANCE 32792
/// The module's own.
#define IDS_TYPE_LDAP 100

#define IDD_LOGS 2263
#define IDC_FLUSH_LOGS 1000
#define IDC_REPORT_FILE 1006
#define IDC_VIEW_REPORT 1023
#define IDC_SAVE_REPORT 1025
#define IDC_REPORT_GROUP 1034
#define IDC_BROWSE_REPORT 1036
#define IDC_GENERATE_REPORT 1051
#define IDC_LOG_LEVEL 1052
#define IDC_EVENT_LEVEL_LABEL 1054
#define IDC_EVENT_LEVEL 1055

#define IDD_LOG_PROGRESS 2264
#define IDC_ELAPSED 1021
#define IDC_LOGGED_SERVICE 1061

#define IDS_LOG_ELAPSED 34
#define IDS_LOG_NONE 36
#define IDS_LOG_MINIMAL 37
#define IDS_LOG_MORE 38
#define IDS_LOG_AUDIT 39
#define IDS_LOG_VERBOSE 40
#define IDS_LOG_DEBUG 41
#define IDS_EVENTS_NONE 42
#define IDS_EVENTS_ALARM 43
#define IDS_EVENTS_WARNING 44
#define IDS_EVENTS_AUDIT 45
#define IDS_OLD_LOG_MINIMAL 46
#define IDS_OLD_LOG_MORE 47
#define IDS_OLD_LOG_LEAST_DEBUG 48
#define IDS_OLD_LOG_MOST_DEBUG 49
#define IDS_REPORT_FILE 59
#define IDS_NO_REPORTS 66
#define IDS_REPORT_KEPT 2046
#define IDS_REPORT_FILTER 32796
