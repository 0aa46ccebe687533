@echo off
rem Prints 3000 bytes through a captured port: ./run --logged-out cmd /c print_file.cmd

rem At a Windows logon TOL starts these two.
start POPPRINT /START
start POPMSG /TOP

rem Her profile holds "SETPRINT LPT2 Laser /d:1" and "SETMSGS ON".
lablogin "Ruth Adeyemi@Sales@Acme"
if errorlevel 1 exit /b 1

del "%TEMP%\report.txt" 2>nul
for /l %%n in (1,1,60) do echo Sales report for the fourth quarter, in Orvex 8.>>"%TEMP%\report.txt"
copy /b "%TEMP%\report.txt" LPT2 >nul

rem The document ends when the port has been silent for a second.
set looks=0
:look
set /a looks+=1 >nul
list_jobs Laser@Sales@Acme
if errorlevel 2 if %looks% lss 100 goto look

rem Leave time to read the message.
pause
POPPRINT /CANCEL
POPMSG /CANCEL
