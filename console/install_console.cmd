@echo off
rem Installs the console, its modules and its companions from the folder in which this file lies.
rem Run it as an administrator of the machine, and again after adding a module.
setlocal
set "here=%~dp0"
set "folder=%here:\=\\%"
set "key=HKEY_LOCAL_MACHINE\Software\Tolmar Applications\Dirvale Zeldesk"
set "values=%TEMP%\install_console.reg"

echo REGEDIT4>"%values%"
for %%m in (ZelUser ZelList ZELNICK ZELGROUP ZELORG ZELDVDA ZelSvc ZelFS ZelLdap ZELVT) do call :record NetDlls\%%m %%m.dll
call :record Attributes ATTREDIT.exe
call :record Browser DVBROWSE.dll
reg import "%values%"
if errorlevel 1 exit /b 1
del "%values%"

regsvr32 /s "%here%ORXOLE.dll"
if errorlevel 1 exit /b 1
for %%m in (DVBROWSE ZelUser ZelList ZELNICK ZELGROUP ZELDVDA ZelSvc) do (
    if exist "%here%%%m.dll" regsvr32 /s "%here%%%m.dll"
    if errorlevel 1 exit /b 1
)
start /wait "" "%here%ZELAPP.exe" /init
exit /b %errorlevel%

:record
if not exist "%here%%2" exit /b
echo [%key%\%1]>>"%values%"
echo "Path"="%folder%%2">>"%values%"
exit /b
